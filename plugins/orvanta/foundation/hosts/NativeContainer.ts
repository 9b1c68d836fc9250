import type { LzmaCodec } from '../compression/LzmaWorkerClient.ts'

export interface PictureOptions {
  source: 'camera' | 'library'
  quality: number
  targetWidth: number
  targetHeight: number
  allowEdit: boolean
  correctOrientation: boolean
  encodingType: 'png' | 'jpeg'
  /** Otherwise the container gives the address of a file. */
  asDataAddress: boolean
}

export interface MailMessage {
  to: string[]
  subject: string
  body: string
}

/**
 * The mobile container that shows a page, with its plug-ins. It also sends the document's events "deviceready",
 * "resume", "online" and "offline".
 */
export interface NativeContainer {
  camera: { getPicture(options: PictureOptions): Promise<string> }
  device: { platform: string; model: string; version: string; uuid: string }
  email: { open(message: MailMessage): void }
  lzma: LzmaCodec
  sleep: { keepAwake(): void; allowSleepAgain(): void }
  splash: { hide(): void }
}

/** Nothing when the page runs elsewhere. */
export function findContainer(): NativeContainer | undefined {
  return (globalThis as { orvantaContainer?: NativeContainer }).orvantaContainer
}
