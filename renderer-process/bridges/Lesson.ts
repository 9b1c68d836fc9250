import type { ShellDesktop } from '#foundation/hosts/ShellDesktop.ts'
import type { PageKind } from '#host/types.ts'
import { host } from '../host.ts'
import { logService } from '../services/LogService.ts'
import { loginService } from '../services/loginService.ts'
import { refCodeService } from '../services/refCodeService.ts'
import { tenantService } from '../services/tenantService.ts'
import { userService } from '../services/userService.ts'

type ServedKind = Extract<PageKind, 'offline' | 'provider' | 'session' | 'whiteboard'>

const everywhere: ServedKind[] = ['offline', 'provider', 'session', 'whiteboard']
const besidesWhiteboard: ServedKind[] = ['offline', 'provider', 'session']

/** The members of `desktop`, each with the kinds of windows whose pages may use it. */
const members: { [Name in keyof ShellDesktop]?: { kinds: ServedKind[]; member: ShellDesktop[Name] } } = {
  refCodeService: { kinds: everywhere, member: refCodeService },
  loginService: { kinds: everywhere, member: loginService },
  logService: { kinds: besidesWhiteboard, member: logService },
  userService: { kinds: besidesWhiteboard, member: userService },
  tenantService: { kinds: besidesWhiteboard, member: tenantService },
  deviceId: { kinds: besidesWhiteboard, member: host.info.machineId },
}

/** Gives the page the shell's services. The web application adds members of its own to the same object. */
export function Lesson(kind: ServedKind): Partial<ShellDesktop> {
  const served = Object.entries(members).filter(([, { kinds }]) => kinds.includes(kind))
  const desktop: Partial<ShellDesktop> = Object.fromEntries(served.map(([name, { member }]) => [name, member]))
  Object.assign(globalThis, { desktop })
  return desktop
}
