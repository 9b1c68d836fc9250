import { lang } from '#foundation/locale/lang.ts'

const OF_TENANT = 'error.tenant.config.authentication'
const SELF_SERVE = 'error.auth.provider'

/** The text of each key by which the school turns a provider down. */
export function providerErrorTexts(): Record<string, string> {
  const { admin, selfServe, emailInvalid, passwordFormat } = lang.tenantAdmin.authentication.error
  return {
    [`${OF_TENANT}.save`]: admin.saveFail,
    [`${OF_TENANT}.invalid.id`]: admin.id,
    [`${OF_TENANT}.invalid.authtype`]: admin.authtype,
    'authProviderId may not be empty': admin.authproviderId,
    'providerName may not be empty': admin.authprovider,
    [`${OF_TENANT}.invalid.authprovider`]: admin.authprovider,
    [`${OF_TENANT}.invalid.providername`]: admin.providername,
    [`${OF_TENANT}.invalid.key`]: admin.key,
    [`${OF_TENANT}.invalid.secret`]: admin.secret,
    [`${OF_TENANT}.invalid.metadata`]: admin.metadata,
    [`${OF_TENANT}.invalid.metadata.malformed.xml`]: admin.metadataXML,
    [`${OF_TENANT}.invalid.ui.login.disabled`]: admin.uiLogin,
    [`${SELF_SERVE}.key.required`]: selfServe.key,
    [`${SELF_SERVE}.secret.required`]: selfServe.secret,
    [`${SELF_SERVE}.url.required`]: selfServe.url,
    [`${SELF_SERVE}.base.required`]: selfServe.base,
    [`${SELF_SERVE}.filter.required`]: selfServe.filter,
    [`${SELF_SERVE}.admin.user.required`]: selfServe.user,
    [`${SELF_SERVE}.admin.pass.required`]: selfServe.pass,
    [`${SELF_SERVE}.admin.invalid.certificate`]: selfServe.certificate,
    [`${SELF_SERVE}.id.invalid`]: selfServe.id,
    'import.person.error.email.invalid': emailInvalid,
    'import.person.error.password.format': passwordFormat,
  }
}
