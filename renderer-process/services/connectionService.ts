import { restUrl } from '#common/shell/restUrl.ts'
import { sharedSettings } from '#common/shell/sharedSettings.ts'
import { ajax, reach } from './ajax.ts'

/** What can be reached from here. */
export const connectionService = {
  /** Resolves when anything answers there. */
  hasOrvantaConnection: (address?: string): Promise<void> => reach(address || sharedSettings().defaultProdTenant),

  /** Keeps the sign-in at the school alive. */
  async ping(tenant: string): Promise<unknown> {
    if (!tenant) throw new Error('Tenant is empty')
    return ajax.post({ url: restUrl(tenant, 'login/keepSessionAlive') })
  },
}
