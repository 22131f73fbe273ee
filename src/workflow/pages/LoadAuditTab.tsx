import { useEffect } from 'react'
import { setIsOnLoadAuditTab } from '../../app/ui/actions'
import { AuditList } from '../../stopService/pages/AuditList'
import { bind } from '../../store/bind'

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
