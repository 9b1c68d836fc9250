import type { AppInfo, WindowManager } from '#host/types.ts'
import type { WindowEvents } from './messages.ts'

export type ShellWindowManager = WindowManager<WindowEvents>

/** What main and every page know of the running application. */
export interface Application {
  readonly info: AppInfo
  readonly windows: ShellWindowManager
}

let current: Application | undefined

/** The process that runs this module says once which application it belongs to. */
export function setApplication(application: Application): void {
  current = application
}

/** For what also works outside the application, in the gallery and in tests of single components. */
export function findApplication(): Application | undefined {
  return current
}

export function application(): Application {
  if (!current) throw new Error('The application is not known yet: call setApplication first')
  return current
}
