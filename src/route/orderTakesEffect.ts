import { type Action, is } from '../store/action'
import { ADD_ORDER } from './actions'

/**
 * Tells whether a new order counts from this action on: as soon as it's queued where orders are addressed by key,
 * else once the server has made it.
 */
export const orderTakesEffect = (action: Action): boolean =>
  (is(action, ADD_ORDER.QUEUED) && Boolean(action.payload.args.orderWithKeyEnabled)) ||
  (is(action, ADD_ORDER.SUCCEEDED) && !action.payload.args.orderWithKeyEnabled)
