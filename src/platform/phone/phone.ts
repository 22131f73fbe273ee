import type { PhoneCallArgs, PhoneCallData, PhoneFunction, PhoneService, Push } from './calls'

/** What happens to the phone, and what comes with it. */
export interface PhoneEvents {
  readonly pause: undefined
  readonly resume: undefined
  readonly back: undefined
  readonly online: undefined
  readonly offline: undefined
  readonly gpsOn: undefined
  readonly gpsOff: undefined
  readonly push: Push
}

export interface PhoneFailure {
  readonly message: string
}

export type CallResult<Data> =
  | { readonly status: 'succeeded'; readonly data: Data }
  /** The driver went back without doing it. */
  | { readonly status: 'cancelled' }
  | { readonly status: 'failed'; readonly error: PhoneFailure }

/** The phone that the app runs on. What a phone doesn't have fails when it's called, and does nothing else. */
export interface Phone {
  /** Resolves once the phone can be used. */
  readonly ready: Promise<void>
  /** Gives back how to stop listening. */
  on<Event extends keyof PhoneEvents>(
    event: Event,
    listener: (detail: PhoneEvents[Event]) => void,
  ): () => void
  /** Calls a function of one of the phone's services. Never throws. */
  call<Service extends PhoneService, Name extends PhoneFunction<Service>>(
    service: Service,
    functionName: Name,
    args: PhoneCallArgs<Service, Name>,
  ): Promise<CallResult<PhoneCallData<Service, Name>>>
  /** Whether there is a network; the events tell only of changes. */
  isOnline(): boolean
  /** Undefined when the phone can't tell. */
  isLocationAvailable(): Promise<boolean | undefined>
  /** Opens the phone's dialler or its text messages. */
  open(address: `tel:${string}` | `sms:${string}`): void
  hideKeyboard(): void
  hideSplashScreen(): void
}
