// Kept for its names: nothing in the product uses this file.

import { type LzmaCodec, LzmaWorkerClient } from '../compression/LzmaWorkerClient.ts'
import { AppEventBus } from '../events/buses.ts'
import { DeviceIdentity } from '../users/DeviceIdentity.ts'
import { CameraService } from './CameraService.ts'
import { cameraViews } from './cameraViews.ts'
import { hostClient } from './HostClient.ts'
import { hostServer } from './HostServer.ts'
import { findContainer, type MailMessage, type NativeContainer } from './NativeContainer.ts'
import { type DeviceRecord, readBrowserDevice, readContainerDevice } from './readDevice.ts'

/**
 * What only a device can do: by the native container around the page, else by the page that hosts this one, else as far
 * as a browser can. Hosted pages may ask for every operation here.
 */
export const NativeServices = {
  hasNative: CameraService.hasNativeUI,

  browser: {
    /** A hosted page opens its windows on the device. */
    init(): void {
      if (!hostClient.isClient()) return
      window.open = (...args) => {
        void hostClient.request('browser', 'open', args)
        return null
      }
    },
    async open(...args: Parameters<Window['open']>): Promise<void> {
      if (findContainer()) window.open(...args)
    },
  },

  camera: CameraService,

  device: {
    async type(): Promise<DeviceRecord> {
      if (hostClient.isClient()) return hostClient.request('device', 'type')
      const container = findContainer()
      return container ? readContainerDevice(container.device, navigator.userAgent) : readBrowserDevice(navigator)
    },
    async id(): Promise<string> {
      if (hostClient.isClient()) return hostClient.request('device', 'id')
      return findContainer()?.device.uuid ?? DeviceIdentity.id
    },
  },

  email: {
    async open(message: MailMessage): Promise<void> {
      const { to, subject, body } = message
      const container = findContainer()
      if (hostClient.isClient()) void hostClient.request('email', 'open', [message])
      else if (container) container.email.open(message)
      else window.location.assign(`mailTo:${to[0] ?? ''}?subject=${subject}&body=${encodeURIComponent(body)}`)
    },
  },

  events: {
    onDeviceReady: (handler: () => unknown) => onDeviceEvent('deviceready', handler),
    onResume: (handler: () => unknown) => onDeviceEvent('resume', handler),
  },

  lzma: {
    /** The device packs and unpacks messages faster than the page's worker. */
    init(): void {
      const codec = findContainer()?.lzma ?? (hostClient.isClient() ? hostCodec : undefined)
      // biome-ignore lint/correctness/useHookAtTopLevel: no hook, in spite of its name
      if (codec) LzmaWorkerClient.useCustom(codec)
    },
    /** The empty text when the codec fails. */
    compress: (text: string, level: number) =>
      new Promise<string>((resolve) => findCodec().compress(text, level, resolve, () => resolve(''))),
    /** The empty text when the codec fails. */
    decompress: (piece: string) =>
      new Promise<string>((resolve) => findCodec().decompress(piece, resolve, () => resolve(''))),
  },

  /** The class of the view that takes pictures with a page's own file input. */
  mobileCamera: async () => (await cameraViews.load()).FilePictureView,

  network: {
    init(): void {
      onDeviceEvent('online', () => AppEventBus.trigger('onlineEvent'))
      onDeviceEvent('offline', () => AppEventBus.trigger('offlineEvent'))
    },
  },

  sleep: {
    keepAwake: () => run('sleep', 'keepAwake', ({ sleep }) => sleep.keepAwake()),
    allowSleepAgain: () => run('sleep', 'allowSleepAgain', ({ sleep }) => sleep.allowSleepAgain()),
  },

  splash: {
    hide: () => run('splash', 'hide', ({ splash }) => splash.hide()),
  },

  update: {
    /** The container hears the event and looks for a newer application. */
    check(onResume = false): Promise<void> {
      const event = new Event(onResume ? 'resume' : 'check', { bubbles: true, cancelable: true })
      return run('update', 'check', () => document.dispatchEvent(event), [onResume])
    },
  },
}

const hostCodec: LzmaCodec = {
  compress: (text, level, done, fail) => {
    hostClient.request<string>('lzma', 'compress', [text, level]).then(done, fail)
  },
  decompress: (piece, done, fail) => {
    hostClient.request<string>('lzma', 'decompress', [piece]).then(done, fail)
  },
}

function findCodec(): LzmaCodec {
  return findContainer()?.lzma ?? LzmaWorkerClient.getInstance()
}

/** Also tells a hosted page, which hears of the container's events in no other way. */
function onDeviceEvent(event: string, handler: () => unknown): void {
  if (findContainer()) {
    hostServer.forward(event)
    document.addEventListener(event, () => handler())
  } else hostClient.listen(event, handler)
}

async function run(
  type: string,
  call: string,
  runInContainer: (container: NativeContainer) => unknown,
  args: unknown[] = [],
): Promise<void> {
  const container = findContainer()
  if (container) runInContainer(container)
  if (hostClient.isClient()) void hostClient.request(type, call, args)
}
