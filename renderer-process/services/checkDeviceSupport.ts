export interface Device {
  kind: string
  id: string
  deviceId: string
  label: string
}

/** As platforms list their devices: some name the kinds and the ids otherwise. */
type PlatformDevice = { kind: string; label: string; id?: string; deviceId?: string }

/** The camera, microphones and loudspeakers, and whether a camera and a microphone can be used. */
export async function checkDeviceSupport(): Promise<Device[] & { disableCamera: boolean; disableMicrophone: boolean }> {
  return describeDevices(await navigator.mediaDevices.enumerateDevices(), location.protocol === 'https:')
}

export function describeDevices(found: PlatformDevice[], isSecure: boolean) {
  const devices: Device[] = []
  // A browser's devices have only inherited properties, which a copy would lose.
  for (const device of found) {
    const kind = kinds.get(device.kind) ?? device.kind
    const id = device.id || device.deviceId || ''
    if (devices.some((known) => known.id === id && known.kind === kind)) continue
    devices.push({ kind, id, deviceId: device.deviceId || id, label: device.label })
  }
  const isUsable = (kind: string) => devices.some((device) => device.kind === kind && device.label)
  const flags = { disableCamera: !isUsable('videoinput'), disableMicrophone: !isUsable('audioinput') }
  for (const device of devices) {
    device.label ||= isSecure ? 'Unnamed device' : `Unnamed ${device.kind}: its name needs a secure page`
  }
  return Object.assign(devices, flags)
}

const kinds = new Map([
  ['audio', 'audioinput'],
  ['video', 'videoinput'],
])
