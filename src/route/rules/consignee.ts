import { truncateText } from '../../util/truncateText'

interface Consignee {
  readonly name?: string
  readonly jobTitle?: string
}

export function getConsigneeLabel(consignee: Consignee | undefined): string {
  if (!consignee) return '-'
  const { name = '', jobTitle = '' } = consignee
  return name && !jobTitle ? name : `${name} - ${jobTitle}`
}

const MAX_LABEL_LENGTH = 27

export const truncateLabel = (label: string): string => truncateText(label, MAX_LABEL_LENGTH)
