import { IntercomService } from './IntercomService.ts'

let isStarted = false

/** The support chat as boot and router see it. Until the boot has started it, all else does nothing. */
export const SupportChat = {
  start(): void {
    IntercomService.install()
    IntercomService.boot()
    IntercomService.toggleTracking()
    isStarted = true
  },

  shutdown: () => isStarted && IntercomService.shutdown(),
  boot: () => isStarted && IntercomService.boot(),
  toggleTracking: (isOn?: boolean) => isStarted && IntercomService.toggleTracking(isOn),
  startOrStop: (path: string) => isStarted && IntercomService.startOrStop(path),
}
