import type { PhoneCallData, PhoneFunction, PhoneService } from '../calls'
import type { IntegrationMessage } from '../integration'
import type { CallResult } from '../phone'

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
  push(message: PushMessage): void
  /** Another app leaves a message. */
  leaveMessage(message: IntegrationMessage): void
  /** How many coordinates the native side still has to send. */
  setCoordinatesQueueSize(size: number): void
  /** The last calls, oldest first. */
  readonly calls: readonly RecordedCall[]
  /** Texts of the notices that the phone has shown by itself. */
  readonly notices: readonly string[]
  /** Addresses of the dialler and of text messages. */
  readonly opened: readonly string[]
}
