import { isEntityNotFound } from '../apiError'
import { isFailed } from '../http'
import { type Operation, path, post, together } from '../operation'
import { createFilters, generateLocationFilters, generateSizesFilters } from '../query'
import type { Id, Ref, StopRecord, Time } from '../records'
import { normalizeStop } from '../schemas'
import { withFile } from './multipart'
import type { SelfBillingOrder } from './orders'

interface OnRoute {
  readonly routeId: Id
}

/** An event of one stop, or of several that the driver serves together. */
interface AtStops extends OnRoute {
  readonly stopKeys: readonly string[]
}

/** The server hears of each stop on its own, at the same time. */
const atEachStop =
  <Args extends OnRoute & { readonly stopKeys: string | readonly string[] }>(
    pathOf: (args: Args, stopKey: string) => string,
    bodyOf: (args: Args, stopKey: string, position: number) => unknown,
    withDefaultHeaders = false,
  ): Operation<Args, readonly unknown[]> =>
  (server, args) =>
    together(
      [args.stopKeys].flat().map((stopKey, position) =>
        server.send({
          method: 'POST',
          path: pathOf(args, stopKey),
          body: bodyOf(args, stopKey, position),
          withDefaultHeaders,
        }),
      ),
    )

/** The path of an event of a stop. */
const event =
  (name: string) =>
  ({ routeId }: OnRoute, stopKey: string) =>
    path`/Route/${routeId}/Stop/${stopKey}/${name}`

interface Departure extends AtStops {
  readonly actualDeparture: Time
}

interface Refusal extends Departure {
  readonly undeliverableCodeId: Id
}

interface Redelivery extends Refusal {
  /** Keys for the stops of the second visits, in the order of `stopKeys`. */
  readonly newKeys: readonly string[]
  /** From when on the customer wants the second visit. */
  readonly tw1Open?: string
}

interface PositionAtStops extends OnRoute {
  readonly stopKeys: string | readonly string[]
  readonly latitude: number
  readonly longitude: number
  /** In metres. */
  readonly accuracy: number
  readonly provider: string
}

const positionOf = (args: PositionAtStops, prefix: 'arrival' | 'departure') => ({
  [`${prefix}AccuracyMeters`]: args.accuracy,
  [`${prefix}Latitude`]: args.latitude,
  [`${prefix}Longitude`]: args.longitude,
  [`${prefix}MobileGpsProvider`]: args.provider,
})

interface Signature extends AtStops {
  readonly signatureHashCode: string
  /** Who signed. */
  readonly consigneeValue: string
  readonly rating?: number
  readonly comment?: string
  readonly filename: string
  /** The image as a data URL. */
  readonly fileRaw: string
}

interface StopKey {
  readonly key: string
}

interface BulkArrival extends OnRoute {
  readonly stops: readonly StopKey[]
  readonly bulkArriveGroupId: number
}

interface Cancellation extends OnRoute {
  readonly stopsKeys: readonly StopKey[]
  readonly cancelId: Id
  readonly actualCancelTime: Time
}

const bulkArrive =
  (step: 'Prepare' | 'Cancel' | 'Finish') =>
  ({ routeId, bulkArriveGroupId }: BulkArrival) =>
    path`/Route/${routeId}/Stop/BulkArrive/${step}/${bulkArriveGroupId}`

/** The server refuses a whole list over one stop that the office has taken away: then it hears of each on its own. */
const orOneByOne =
  <Args, Data>(
    atAll: Operation<Args, Data>,
    toEach: (args: Args) => readonly Args[],
  ): Operation<Args, Data | readonly Data[]> =>
  async (server, args) => {
    const answer = await atAll(server, args)
    const each = toEach(args)
    return isFailed(answer) && isEntityNotFound(answer.error) && each.length > 1
      ? together(each.map(one => atAll(server, one)))
      : answer
  }
const inGroup = <Args extends BulkArrival>(operation: Operation<Args, unknown>) =>
  orOneByOne(operation, args => args.stops.map(stop => ({ ...args, stops: [stop] })))

const departStop = atEachStop(event('Depart'), ({ actualDeparture }: Departure) => ({ actualDeparture }))

const CLONE = [
  'id',
  'key',
  'udfs.id',
  'udfs.key',
  'udfs.value',
  'instructions',
  'transport.id',
  'transport.key',
  'transport.date',
  ...generateSizesFilters('', { withAliasConfig: true }),
  'cancelCode.id',
  'undeliverableCode.id',
  'redeliveryStop.id',
  'plannedSequenceNum',
  'plannedArrival',
  'plannedDeparture',
  'actualArrival',
  'actualDeparture',
  'stopDocuments.id',
  'stopDocuments.documentNumber',
  'stopDocuments.documentDescription',
  'stopType.id',
  'stopType.key',
  'stopType.type',
  'stopType.description',
  'stopType.locationRequired',
  ...generateLocationFilters('location.'),
  'orders.id',
  'orders.lineItems.id',
]

export const stopOperations = {
  arriveStop: atEachStop(
    event('Arrive'),
    ({ actualArrival }: AtStops & { readonly actualArrival: Time }) => ({ actualArrival }),
  ),
  startService: atEachStop(
    event('StartService'),
    ({ actualService }: AtStops & { readonly actualService: Time }) => ({ actualService }),
  ),
  departStop,
  departStopOnBulkArrive: departStop,
  undeliverStop: atEachStop(event('Return'), ({ actualDeparture, undeliverableCodeId }: Refusal) => ({
    actualDeparture,
    undeliverableCode: { id: undeliverableCodeId },
  })),
  redeliverStop: atEachStop(event('Redelivery'), (args: Redelivery, _, position) => ({
    actualDeparture: args.actualDeparture,
    undeliverableCode: { id: args.undeliverableCodeId },
    key: args.newKeys[position],
    ...(args.tw1Open && { suggestedTimeWindowOpen: args.tw1Open }),
  })),
  cancelStop: orOneByOne(
    post(
      ({ routeId }: Cancellation) => path`/Route/${routeId}/Stop/Cancel`,
      ({ stopsKeys, cancelId, actualCancelTime }) => ({
        stops: stopsKeys,
        cancelCode: { id: cancelId },
        actualCancel: actualCancelTime,
      }),
    ),
    args => args.stopsKeys.map(stop => ({ ...args, stopsKeys: [stop] })),
  ),

  prepareBulkArrive: inGroup(post(bulkArrive('Prepare'), ({ stops }) => ({ stopBulkArriveList: stops }))),
  cancelBulkArrive: inGroup(post(bulkArrive('Cancel'), ({ stops }) => ({ stopBulkArriveList: stops }))),
  finishBulkArrive: inGroup(
    post(
      (args: BulkArrival & { readonly actualStartTime: Time; readonly actualFinishTime: Time }) =>
        bulkArrive('Finish')(args),
      ({ stops, actualStartTime, actualFinishTime }) => ({
        stopBulkArriveList: stops,
        startBulkArrive: actualStartTime,
        endBulkArrive: actualFinishTime,
      }),
    ),
  ),

  sendStopSignature: atEachStop(
    ({ routeId }: Signature) => path`/Route/${routeId}/Stop/Signature`,
    ({ consigneeValue, rating, comment, signatureHashCode, fileRaw, filename }, stopKey) =>
      withFile(
        'signature',
        { stop: { key: stopKey }, name: consigneeValue, rating, comment, hashCode: signatureHashCode },
        fileRaw,
        filename,
      ),
  ),
  sendReasonToNotSignStop: atEachStop(
    event('NoSignature'),
    ({ signatureReasonCodeId }: AtStops & { readonly signatureReasonCodeId: Id }) => ({
      signatureReasonCode: { id: signatureReasonCodeId },
    }),
  ),
  /** Someone new who may sign at a location. */
  sendConsignee: post(
    '/LocationConsignee',
    ({
      jobTitle,
      location,
      name,
    }: {
      readonly jobTitle: string
      readonly location: Ref
      readonly name: string
    }) => ({ jobTitle, location, name }),
  ),

  sendStopGeolocation: atEachStop(event('GeoLocation'), (args: PositionAtStops) =>
    positionOf(args, 'arrival'),
  ),
  sendStopServiceGeolocation: atEachStop(
    event('GeoLocationStartService'),
    ({ accuracy, latitude, longitude, provider }: PositionAtStops) => ({
      serviceAccuracyMeters: accuracy,
      serviceLatitude: latitude,
      serviceLongitude: longitude,
      // Only here the server writes GPS in capitals.
      serviceMobileGPSProvider: provider,
    }),
    true,
  ),
  sendStopDepartureGeolocation: atEachStop(event('GeoLocationDeparture'), (args: PositionAtStops) =>
    positionOf(args, 'departure'),
  ),
  sendStopSignatureGeolocation: atEachStop(
    ({ routeId }: PositionAtStops) => path`/Route/${routeId}/Stop/Signature/GeoLocation`,
    ({ accuracy, latitude, longitude, provider }, stopKey) => ({
      stop: { key: stopKey },
      accuracyMeters: accuracy,
      latitude,
      longitude,
      mobileGpsProvider: provider,
    }),
  ),

  addStop: post(
    ({
      routeId,
    }: OnRoute & {
      readonly stopKey: string
      readonly locationId: Id
      readonly stopTypeId: Id
      readonly tw1Open?: string
    }) => path`/Route/${routeId}/AddStop`,
    ({ locationId, stopTypeId, stopKey, tw1Open }) => ({
      stop: {
        location: { id: locationId },
        stopType: { id: stopTypeId },
        key: stopKey,
        ...(tw1Open && { suggestedTimeWindowOpen: tw1Open }),
      },
      placement: 'LAST',
    }),
    normalizeStop,
  ),
  /** The driver pays for what is missing, as if there had been a stop for it. */
  addSelfBillingStop: post(
    ({
      routeId,
    }: OnRoute & {
      readonly stopKey: string
      readonly stopTypeId: Id
      readonly orders: readonly SelfBillingOrder[]
      readonly actualArrival: Time
      readonly actualDeparture: Time
      readonly transportId?: Id | null
      readonly locationId?: Id | null
    }) => path`/Route/${routeId}/AddStop`,
    ({ stopTypeId, stopKey, actualArrival, actualDeparture, transportId, orders, locationId }) => ({
      stop: {
        stopType: { id: stopTypeId },
        key: stopKey,
        actualArrival,
        actualDeparture,
        transport: { id: transportId },
        orders,
        ...(locationId && { location: { id: locationId } }),
      },
      placement: 'LAST',
    }),
    (answer?: StopRecord) => {
      const made = normalizeStop(answer)
      // A stop that the phone doesn't see would be billed once more. Asked again, the server makes no second.
      if (made.result === undefined) throw new Error('The answer is no stop')
      return made
    },
  ),
  cloneStop: post(
    ({
      originalStopKey,
      routeId,
      billingRulesEnabled,
    }: OnRoute & {
      readonly originalStopKey: string
      readonly newStopKey?: string
      readonly tw1Open?: string
      readonly billingRulesEnabled?: boolean
    }) => {
      const criteria = createFilters(billingRulesEnabled ? [...CLONE, 'orders.orderInvoices.*'] : CLONE)
      return path`/Stop/${originalStopKey}/Route/${routeId}/Clone?criteria=${criteria}`
    },
    ({ newStopKey, tw1Open }) => ({
      key: newStopKey,
      ...(tw1Open && { suggestedTimeWindowOpen: tw1Open }),
    }),
    normalizeStop,
  ),
}
