import { RestClient } from '#foundation/rest/RestClient.ts'
import type { AuthenticationProviderRecord, Named, ProviderType } from '#tenant-server/contract/setup.ts'

type Provider = AuthenticationProviderRecord

const SELF_SERVE = '/authenticationProvider'
const OF_TENANT = '/tenant/authentication'

/** The school's providers: the self-serve ones ("client"), and those of the tenant's configuration. */
export const TenantAuthenticationService = {
  findAuthenticationSchemas: (tenantId = '') =>
    send<{ authentications: Provider[] }>('POST', `${OF_TENANT}/findByTenant`, { id: tenantId }),
  getRefAuthTypes: () =>
    send<Named[]>('POST', '/configReferenceType/findReferenceCodesByTypeId', {
      referenceTypeId: 'f43f4c21be7b44cab1822a0a51a41f2a',
    }),
  getRefAuthProviders: () => send<ProviderType[]>('GET', `${OF_TENANT}/types/list`),
  getClientRefAuthProviders: () => send<ProviderType[]>('GET', `${SELF_SERVE}/types/list`),
  getClientRefAuthTypesList: () => send<Provider[]>('GET', `${SELF_SERVE}/list`),
  saveClientAuthenticationType: saving(SELF_SERVE),
  saveAuthenticationType: saving(OF_TENANT),
  deleteClientAuthentication: (id: string) => send('DELETE', SELF_SERVE, { id }),
  deleteAuthentication: (id: string) => send('DELETE', OF_TENANT, { id }),
}

function saving(url: string) {
  return (record: Provider, id: Provider['id'], tenantId: string) =>
    send<Provider>('POST', url, { ...record, ...(id && { id }), tenantId })
}

function send<Data>(method: string, url: string, body?: object) {
  return RestClient.handle<Data>({ method, url, data: body && JSON.stringify(body) }, true)
}
