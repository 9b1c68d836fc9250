/*
 * Publishes the shell's services to a page as the global `desktop`, limited to what its kind of
 * window may use. A table pairs each member with those kinds, and Lesson picks from it by the kind
 * it is given. The members of whiteboardService are added afterwards for every kind, outside the
 * table.
 */
import { refCodeService } from '#common/entities/refCodeService.ts'
import { logService } from '#common/LogService.ts'
import type { ShellDesktop } from '#foundation/hosts/ShellDesktop.ts'
import type { PageKind } from '#host/types.ts'
import { host } from '../host.ts'
import { activityService } from '../services/activity/ActivityService.ts'
import { assessmentService } from '../services/assessment/AssessmentService.ts'
import { lessonService } from '../services/lesson/LessonService.ts'
import { Handler, Transmitter } from '../services/lesson/localBus.ts'
import { loginService } from '../services/loginService.ts'
import { presenterSessionCallbackService } from '../services/presenterSessionCallbackService.ts'
import { recognitionService } from '../services/recognition/recognitionService.ts'
import { tenantService } from '../services/tenantService.ts'
import { userService } from '../services/userService.ts'
import { whiteboardService } from '../windows/whiteboard/whiteboardService.ts'

type ServedKind = Extract<PageKind, 'offline' | 'provider' | 'session' | 'whiteboard'>

/**
 * A kind added to ServedKind must be added to these lists by hand; the compiler accepts them
 * without it.
 */
const everywhere: ServedKind[] = ['offline', 'provider', 'session', 'whiteboard']
const besidesWhiteboard: ServedKind[] = ['offline', 'provider', 'session']

/** The members of `desktop`, each with the kinds of windows whose pages may use it. */
const members: { [Name in keyof ShellDesktop]?: { kinds: ServedKind[]; member: ShellDesktop[Name] } } = {
  lessonService: { kinds: everywhere, member: asMember<'lessonService'>(lessonService) },
  activityService: { kinds: everywhere, member: asMember<'activityService'>(activityService) },
  assessmentService: { kinds: besidesWhiteboard, member: asMember<'assessmentService'>(assessmentService) },
  refCodeService: { kinds: everywhere, member: refCodeService },
  recognitionService: { kinds: everywhere, member: asMember<'recognitionService'>(recognitionService) },
  DataHandler: { kinds: everywhere, member: Handler },
  DataTransmitter: { kinds: everywhere, member: Transmitter },
  loginService: { kinds: everywhere, member: loginService },
  logService: { kinds: besidesWhiteboard, member: logService },
  userService: { kinds: besidesWhiteboard, member: userService },
  tenantService: { kinds: besidesWhiteboard, member: tenantService },
  presenterSessionCallbackService: {
    kinds: ['offline', 'session', 'whiteboard'],
    member: presenterSessionCallbackService,
  },
  deviceId: { kinds: besidesWhiteboard, member: host.info.machineId },
}

/** Gives the page the shell's services. The web application adds members of its own to the same object. */
export function Lesson(kind: ServedKind): Partial<ShellDesktop> {
  // Of the 13 members, a whiteboard gets 8, and a provider gets all but
  // presenterSessionCallbackService.
  const served = Object.entries(members).filter(([, { kinds }]) => kinds.includes(kind))
  const desktop: Partial<ShellDesktop> = Object.fromEntries(served.map(([name, { member }]) => [name, member]))
  // The inner assign changes `desktop` itself, so the global and the returned object are one and
  // the same. On equal names whiteboardService wins, and only its own enumerable properties are
  // copied.
  Object.assign(globalThis, { desktop: Object.assign(desktop, whiteboardService) })
  return desktop
}

/** The web application calls with records of its own, which the shell takes for what it reads of them. */
function asMember<Name extends keyof ShellDesktop>(service: object): ShellDesktop[Name] {
  // Nothing is checked or converted at run time, and the compiler no longer compares the service
  // with the member's type.
  return service as ShellDesktop[Name]
}
