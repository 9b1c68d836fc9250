/*
 * Asks the back-end for the tenant's configuration and puts the answer through
 * `TenantConfigSchema` before handing it on.
 */
import { type TenantConfig, TenantConfigSchema } from '../records/TenantConfigSchema.ts'
import { FetchClient } from '../rest/FetchClient.ts'

export const TenantFeatureService = {
  async getFeatures(): Promise<{ data: TenantConfig }> {
    const { data } = await FetchClient.post('config/findTenantFeatureDetails', {})
    return { data: TenantConfigSchema(data) }
  },
}
