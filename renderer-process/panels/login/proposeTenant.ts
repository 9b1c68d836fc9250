import { logService } from '#common/LogService.ts'
import { sharedSettings } from '#common/shell/sharedSettings.ts'
import { host } from '../../host.ts'
import { tenantService } from '../../services/tenantService.ts'
import { backEndAddress } from '../../utils/backEndAddress.ts'

/** The school with which the address field begins. Without one chosen before, a suggestion counts until the shell ends. */
export async function proposeTenant(selectedTenant: string, useRecommendedTenant: boolean): Promise<string> {
  if (!selectedTenant && !tenantService.tenant && useRecommendedTenant) {
    const suggestion = await suggestTenant()
    // The teacher may have saved another school meanwhile. Kept for longer, it would outlast the installation's own setting.
    if (!tenantService.tenant) host.windows.shared.set('tenant', backEndAddress(suggestion))
  }
  const tenant = selectedTenant || tenantService.tenant
  if (tenant) tenantService.addLastTenant(tenant)
  return tenant
}

function suggestTenant(): Promise<string> {
  return tenantService.getSuggestedTenant().catch((error) => {
    logService.warn('proposeTenant -> no suggestion', error)
    const { defaultDevTenant, defaultProdTenant } = sharedSettings()
    return host.info.isDevelopment ? defaultDevTenant : defaultProdTenant
  })
}
