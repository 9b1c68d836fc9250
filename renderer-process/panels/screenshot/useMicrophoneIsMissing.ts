/*
 * Checks the devices on mounting and again at each 'devicechange', so the answer follows what is
 * plugged in or out. Until the first check ends, the microphone counts as present.
 */
import { useEffect, useState } from 'react'
import { logService } from '#common/LogService.ts'
import { checkDeviceSupport } from '../../services/checkDeviceSupport.ts'

/** Whether there is no microphone to record with. One that is plugged in later counts too. */
export function useMicrophoneIsMissing(): boolean {
  const [isMissing, setIsMissing] = useState(false)
  useEffect(() => {
    const { mediaDevices } = navigator
    const check = () =>
      checkDeviceSupport().then(
        ({ disableMicrophone }) => setIsMissing(disableMicrophone),
        (error) => {
          // A check that fails counts as no microphone.
          logService.warn('renderer-process/panels/screenshot -> checkDeviceSupport', error)
          setIsMissing(true)
        },
      )
    void check()
    // Browsers leave `mediaDevices` undefined in an insecure context, hence the `?.`.
    mediaDevices?.addEventListener('devicechange', check)
    return () => mediaDevices?.removeEventListener('devicechange', check)
  }, [])
  return isMissing
}
