/*
 * Routes requests about authentication providers in two sets: paths under /authenticationProvider
 * work on the self-serve kinds, those under /tenant/authentication on the kinds of the whole
 * tenant. Both sets run the same functions and differ in the access they ask for and in the
 * isOfTenant flag they pass on. That flag limits what a request can list, save or remove, so a
 * path must pass the one that fits its access.
 */
import type { User } from '../../auth/users.ts'
import { id, line } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { type Call, resource } from '../../http/resource.ts'
import { fixedId } from '../referenceData/fixedId.ts'
import { listProviders, listProviderTypes } from './records.ts'
import { PROVIDER_FIELDS, saveProvider, unknownProvider } from './saveProvider.ts'

const SELF_SERVE = ['AUTHENTICATION_PROVIDER_MANAGE', 'TENANT_CONFIGURATION_ADMIN'] as const
const TENANT = 'TENANT_CONFIGURATION_ADMIN'
const AUTH_TYPES = 'f43f4c21be7b44cab1822a0a51a41f2a'

/** The providers at which the school's users sign in or have their drives, as administrators keep them. */
export const authProviders = resource({
  'GET /authenticationProvider/types/list': { access: SELF_SERVE, answer: (call) => listProviderTypes(call, false) },
  'GET /authenticationProvider/list': { access: SELF_SERVE, answer: (call) => listProviders(call, false) },
  'POST /authenticationProvider': {
    access: SELF_SERVE,
    body: PROVIDER_FIELDS,
    answer: (call) => save(call, call.body, false),
  },
  'DELETE /authenticationProvider': {
    access: SELF_SERVE,
    body: { id },
    answer: (call) => remove(call, call.body.id, false),
  },
  'GET /tenant/authentication/types/list': { access: TENANT, answer: (call) => listProviderTypes(call, true) },
  'POST /tenant/authentication/findByTenant': {
    access: TENANT,
    answer: (call) => ({ authentications: listProviders(call, true) }),
  },
  'POST /tenant/authentication': {
    access: TENANT,
    body: PROVIDER_FIELDS,
    answer: (call) => save(call, call.body, true),
  },
  'DELETE /tenant/authentication': { access: TENANT, body: { id }, answer: (call) => remove(call, call.body.id, true) },
  'POST /configReferenceType/findReferenceCodesByTypeId': {
    access: SELF_SERVE,
    body: { referenceTypeId: line },
    answer: ({ body }) => {
      // One reference type is known here, and any other id is refused with the field named. The
      // ids in the answer are derived from the names by fixedId rather than looked up in the
      // database.
      if (body.referenceTypeId !== AUTH_TYPES) throw refusal(400, 'error.reference.type.unknown').at('referenceTypeId')
      return ['oauth', 'ldap', 'saml'].map((name) => ({ id: fixedId('authentication type', name), name }))
    },
  },
})

function save(call: Call & { user: User }, entries: Read<typeof PROVIDER_FIELDS>, isOfTenant: boolean) {
  const savedId = saveProvider(call, entries, isOfTenant)
  // Reads the list again instead of echoing the form, so the answer carries the stored values and
  // hasSecret in place of the secret.
  return listProviders(call, isOfTenant).find((provider) => provider.id === savedId)
}

function remove(call: Call, providerId: string, isOfTenant: boolean): boolean {
  // Looking in the list first keeps a self-serve caller from deleting a tenant provider by its id.
  // An operator's provider is listed but has no row, so it must fail at the delete that follows.
  const isListed = listProviders(call, isOfTenant).some((provider) => provider.id === providerId)
  if (!isListed || !call.db.run('DELETE FROM auth_provider WHERE id = ?', providerId)) throw unknownProvider(isOfTenant)
  return true
}
