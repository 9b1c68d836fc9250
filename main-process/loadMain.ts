/*
 * Creates a desk and passes it, together with the shell and the settings, to a list of registering
 * functions. Those whose parameters stand in that order are listed directly; short arrow functions
 * adapt the ones that want the desk sooner or no settings. The calls run one after the other, and
 * nothing they start is awaited, so work that a module goes on with by itself may still be running
 * when loadMain has returned.
 */
import { registerSettings } from './components/panels/Settings.ts'
import { registerAnalytics } from './services/analytics/analyticsService.ts'
import { registerCaptures } from './services/captures/captures.ts'
import { registerEntities } from './services/entities/entityServices.ts'
import { registerFileServices } from './services/files/fileServices.ts'
import { registerLessonService } from './services/lesson/LessonService.ts'
import { registerPreferences } from './services/preferences.ts'
import { registerProtection } from './services/protection.ts'
import { registerRecognition } from './services/recognition/recognitionServices.ts'
import { registerSchoolRequests } from './services/schoolRequests.ts'
import { registerSystemServices } from './services/systemServices.ts'
import type { Settings } from './settings.ts'
import { shareSettings } from './shareSettings.ts'
import type { Shell } from './shell.ts'
import { Desk, registerDesk } from './windows/Desk.ts'
import { registerSignInChallenges } from './windows/login/signInChallenges.ts'
import { registerOpenWork } from './windows/openWork.ts'
import { registerOrvanta } from './windows/orvanta/orvanta.ts'
import { registerSessionWindows } from './windows/session/sessionWindows.ts'
import { registerWheel } from './windows/wheel/wheel.ts'
import { registerWhiteboard } from './windows/whiteboard/whiteboard.ts'

/**
 * The modules of the main process, in the order of their paths. A quit is announced to them in this order, so that
 * those under `services` may hold it before the wheel closes its windows.
 */
const modules: Array<(shell: Shell, settings: Settings, desk: Desk) => void> = [
  shareSettings,
  registerSettings,
  registerAnalytics,
  (shell, _, desk) => registerCaptures(shell, desk),
  (shell, settings, desk) => registerEntities(shell, desk, settings),
  registerFileServices,
  registerLessonService,
  registerPreferences,
  registerProtection,
  registerRecognition,
  registerSchoolRequests,
  registerSystemServices,
  (shell, _, desk) => registerDesk(shell, desk),
  registerSignInChallenges,
  registerOpenWork,
  (shell, _, desk) => registerOrvanta(shell, desk),
  registerSessionWindows,
  registerWheel,
  registerWhiteboard,
]

export function loadMain(shell: Shell, settings: Settings): void {
  // Made before the list runs, since the modules that take a desk must work on this same instance;
  // a second one would have a state of its own.
  const desk = new Desk(shell)
  // No error is caught here: a module that throws leaves those after it unregistered, and the
  // error goes on to the caller.
  for (const register of modules) register(shell, settings, desk)
}
