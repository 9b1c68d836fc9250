import { registerSettings } from './components/panels/Settings.ts'
import { registerLessonService } from './services/lesson/LessonService.ts'
import type { Shell } from './shell.ts'
import { registerWheel } from './windows/wheel/wheel.ts'

/**
 * The modules of the main process, in the order of their paths. A quit is announced to them in this order, so that
 * those under `services` may hold it before the wheel closes its windows.
 */
const modules: Array<(shell: Shell) => void> = [registerSettings, registerLessonService, registerWheel]

export function loadMain(shell: Shell): void {
  for (const register of modules) register(shell)
}
