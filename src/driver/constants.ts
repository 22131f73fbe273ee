// What a driver or helper does: the type of an event and, until the next one, the status.
export const ON_DUTY = 'ON_DUTY'
export const OFF_DUTY = 'OFF_DUTY'
export const DRIVING_START = 'DRIVING_START'
export const DRIVING_END = 'DRIVING_END'
export const BREAK_START = 'BREAK_START'
export const BREAK_END = 'BREAK_END'
export const LUNCH_START = 'LUNCH_START'
export const LUNCH_END = 'LUNCH_END'
export const WAIT_START = 'WAIT_START'
export const WAIT_END = 'WAIT_END'

/** In the code that a helper shows: the duty began with the driver's. */
export const DUTY_TIME_DRIVER = 'driver'
