import { restUrl } from '#common/shell/restUrl.ts'
import { host } from '../host.ts'
import { ajax } from './ajax.ts'
import { tenantService } from './tenantService.ts'

export interface ShellUser {
  id: string
  userId?: string
  userLoginId?: string
  displayName?: string
  /** The address of the school where the user is signed in. */
  tenant: string
  [member: string]: unknown
}

const key = 'user'

/** The signed-in user, whom all of the shell's windows share. */
export const userService = {
  get isLoggedIn(): boolean {
    return Boolean(host.windows.shared.get(key))
  },

  get userId(): string | undefined {
    return (host.windows.shared.get(key) as ShellUser | null | undefined)?.id
  },

  async getUser(force = false): Promise<ShellUser> {
    const known = host.windows.shared.get(key) as ShellUser | null | undefined
    if (known && !force) return known
    const { tenant } = tenantService
    const user = { ...(await ajax.post<ShellUser>({ url: restUrl(tenant, 'login/user') })), tenant }
    host.windows.shared.set(key, user)
    return user
  },

  logout(): void {
    host.windows.shared.set(key, null)
  },
}
