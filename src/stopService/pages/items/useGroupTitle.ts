import { useIntl } from 'react-intl'
import { NO_GROUP } from '../../../route/itemChecking/itemGroups'
import type { GroupRow } from '../../../route/itemChecking/rows'
import { getGroupTitle } from '../../../route/selectors'

/** What has no brand, for example, is a group too. */
export function useGroupTitle(group: GroupRow | undefined): string {
  const { formatMessage } = useIntl()
  const title = group ? getGroupTitle(group) : ''
  return title === NO_GROUP ? formatMessage({ id: 'driver.no.group' }) : title
}
