import type { PhoneCallData, PhoneFunction, PhoneService } from '../calls'
import type { IntegrationMessage } from '../integration'
import type { CallResult } from '../phone'
import type { ScheduledNotice } from './notices'
import type { AppName, OpenedApp, WayBack } from './openedApps'

/** A call that the app made. Passwords are left out. */
export interface RecordedCall {
  readonly service: PhoneService
  readonly functionName: string
  readonly args: unknown
}

export interface PushMessage {
  readonly id?: number
  readonly sequence?: number
  readonly type?: string
  readonly action?: string
  /** JSON text. */
  readonly content?: string
}

export interface PrintedDocument {
  /** Its kind. */
  readonly name: string
  readonly data: unknown
}

/** What tests, and the panel, do with a simulated phone. */
export interface PhoneControls {
  /** Without a place it's where the browser says. */
  setPosition(place?: {
    readonly latitude: number
    readonly longitude: number
    readonly accuracy?: number
  }): void
  setOnline(isOnline: boolean): void
  setGps(isOn: boolean): void
  pause(): void
  resume(): void
  pressBack(): void
  /** What the scanner reads next. */
  setNextScan(text: string): void
  /** What the camera takes next, as a data URL. */
  setNextPicture(picture: string): Promise<void>
  /** How the next call of a function ends, whatever the phone would do. */
  answerNext<Service extends PhoneService, Name extends PhoneFunction<Service>>(
    service: Service,
    functionName: Name,
    result: CallResult<PhoneCallData<Service, Name>>,
  ): void
  failNext<Service extends PhoneService>(service: Service, functionName: PhoneFunction<Service>): void
  /** How the driver comes back from an app that is opened next; without a word in the first way it has. */
  comeBack<Name extends AppName>(name: Name, way: WayBack<Name>): void
  /** From now on opened apps wait for somebody to come back from them. */
  play(): void
  /** Those that wait. */
  readonly openedApps: readonly OpenedApp[]
  readonly printed: readonly PrintedDocument[]
  /** A registered phone hears the simulated server's pushes by itself; this is one more, or one again. */
  push(message: PushMessage): void
  /** Whether the server's pushes get lost on their way. */
  losePushes(areLost: boolean): void
  /** Another app leaves a message. */
  leaveMessage(message: IntegrationMessage): void
  /** Messages that another app could leave now, by their kinds, if the server is a simulated one. */
  fetchMessages(): Promise<Readonly<Record<string, IntegrationMessage>>>
  /** The last calls, oldest first. */
  readonly calls: readonly RecordedCall[]
  /** Texts of the notices that the phone has shown by itself, and those that are to come. */
  readonly notices: readonly string[]
  readonly scheduledNotices: readonly ScheduledNotice[]
  /** Addresses of the dialler and of text messages. */
  readonly opened: readonly string[]
  /** Hears that something above has changed. Gives back how to stop listening. */
  subscribe(listener: () => void): () => void
}
