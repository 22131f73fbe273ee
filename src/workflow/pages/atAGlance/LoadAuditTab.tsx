import { useEffect } from 'react'
import { AuditList } from '../../../stopService/pages/items/AuditList'
import { bind } from '../../../store/bind'
import { setIsOnLoadAuditTab } from '../../../ui/actions'

/** Whether everything is on the truck. The driver can't leave the depot without having been here. */
export const LoadAuditTab = bind(
  {},
  { setIsOnLoadAuditTab },
)(({ setIsOnLoadAuditTab }) => {
  useEffect(() => {
    setIsOnLoadAuditTab(true)
    return () => setIsOnLoadAuditTab(false)
  }, [setIsOnLoadAuditTab])
  return <AuditList />
})
