/*
 * Runs a routine in a real store and records the types of all actions that pass, to show what a
 * handler that was cut short still sends.
 */
import { configureStore, type Middleware, Tuple } from '@reduxjs/toolkit'
import createSagaMiddleware from 'redux-saga'
import { expect, it } from 'vitest'
import type { Action, ActionType } from './action'
import { send, wait } from './effects'
import { latest, startRoutine } from './watch'

const SEARCH = 'SEARCH' as ActionType<string>

it('sends nothing for a handler that was ended, but lets it tidy up', async () => {
  const routines = createSagaMiddleware()
  const sent: unknown[] = []
  const record: Middleware = () => next => action => {
    sent.push((action as Action).type)
    return next(action)
  }
  const store = configureStore({ reducer: () => null, middleware: () => new Tuple(routines, record) })
  const routine = routines.run(startRoutine, [
    latest(SEARCH, function* () {
      try {
        yield* wait(1)
        return { type: 'FOUND', payload: undefined }
      } finally {
        // Yielding here during a cancellation lets `run` go on after its `yield*`, so only its
        // check of `cancelled()` keeps it from sending an answer.
        yield* send({ type: 'READY', payload: undefined })
      }
    }),
  ])
  store.dispatch({ type: SEARCH, payload: 'a' })
  store.dispatch({ type: SEARCH, payload: 'ab' })
  await new Promise(resolve => setTimeout(resolve, 20))
  routine.cancel()
  // The first READY comes from the search for 'a', ended by 'ab'; the second precedes FOUND
  // because `finally` runs before the answer is sent.
  expect(sent).toEqual([SEARCH, SEARCH, 'READY', 'READY', 'FOUND'])
})
