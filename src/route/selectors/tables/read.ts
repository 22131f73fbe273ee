import type { RootState } from '../../../store/state'
import type { RouteEntitiesState } from '../../entities/state'
import type { RouteTableName, RouteTables } from '../../records'
import type { RouteState } from '../../reducer'
import type { StopState } from '../../stop/state'

// Selectors that read one field as it stands. Its default is its first value, in the reducers.

export const table =
  <Name extends RouteTableName>(name: Name) =>
  ({ route }: RootState): RouteTables[Name] =>
    route.entities.entities[name]

export const entitiesField =
  <Field extends keyof RouteEntitiesState>(name: Field) =>
  ({ route }: RootState): RouteEntitiesState[Field] =>
    route.entities[name]

export const stopField =
  <Field extends keyof StopState>(name: Field) =>
  ({ route }: RootState): StopState[Field] =>
    route.stop[name]

export const routeField =
  <Field extends keyof RouteState>(name: Field) =>
  ({ route }: RootState): RouteState[Field] =>
    route[name]
