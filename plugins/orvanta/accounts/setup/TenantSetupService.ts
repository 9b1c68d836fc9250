import { RestClient } from '#foundation/rest/RestClient.ts'
import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import type { BandSet } from '#tenant-server/contract/setup.ts'

const EVERYTHING = 9999

/** The requests of the setup page that concern no single kind of entity. */
export const TenantSetupService = {
  /** The school's sets of performance bands, for all staff. */
  getBands: ({ sortField = 'title', paging = false }: { sortField?: string; paging?: boolean } = {}) =>
    ask<BandSet[]>('getBands', { sortField, pageSize: paging ? undefined : EVERYTHING }),
}

function ask<Data>(operation: string, body: object = {}): Promise<RestEnvelope<Data>> {
  return RestClient.handle<Data>({ url: `/tenantSetup/${operation}`, data: JSON.stringify(body) }, true)
}
