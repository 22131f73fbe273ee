// What can be wrong with the due date of a bank check.
export const DUE_DATE_INVALID_FORMAT = 'invalidDueDate'
export const DUE_DATE_INVALID_DIFF = 'invalidDueDateDiff'
