import { truncateText } from '../../util/truncateText'

/** Longest name, and longest job title, of someone who signs. */
export const CONSIGNEE_MAX_LENGTH = 45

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
