import { logService } from '#common/LogService.ts'
import { restUrl } from '#common/shell/restUrl.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { Turns } from '#host/Turns.ts'
import { callbackAddress, OAUTH_PROVIDER_IDS, OAUTH_PROVIDERS } from '../constants/OAUTH_PROVIDERS.ts'
import { STORAGE } from '../constants/STORAGE.ts'
import { host } from '../host.ts'
import { backEndAddress } from '../utils/backEndAddress.ts'
import { LocalStore } from '../utils/LocalStore.ts'
import { ajax, isEndOfSignIn, SHORT_PATIENCE } from './ajax.ts'
import { desk } from './desk.ts'
import { loginService } from './loginService.ts'
import { rememberedLogin } from './rememberedLogin.ts'
import { tenantService } from './tenantService.ts'
import { userService } from './userService.ts'

export const USER_ROLE = { STAFF: 'STAFF' } as const

/** Signs this device in again without the password. */
export interface SignInRecord {
  userLoginId: string
  deviceId: string
  deviceAccessToken: string
}

export interface OAuthRegistration {
  /** Whether the user wants e-mails with tips. */
  emailOptIn?: boolean
  role?: string
  [member: string]: unknown
}

const emailOptInType = { id: '818e531481f74851a54ef9dc94dfff77' }

/** The school's last answer decides who is signed in, so a typed sign-in waits for the automatic one. */
const signIns = new Turns()

/** Leads in again until the shell ends, also where the device remembers nobody. */
let recordOfToday: SignInRecord | undefined

/** What the system last said to whoever wants to stay signed in. */
let canKeep: Promise<boolean> | undefined

/** Signs the teacher in to the school and out again. */
export const authService = {
  async login(userId: string, password: string, tenant: string): Promise<SignInRecord> {
    const today = recordOfToday
    const stored = LocalStore.getValue(STORAGE.USER_CREDENTIALS)
    authService.forgetDevice()
    const data = { userId, password, role: USER_ROLE.STAFF, deviceId: host.info.machineId }
    const submit = () => ajax.post<SignInRecord>({ url: restUrl(tenant, 'login/submit'), data })
    const record = await signIns.take(submit).catch((error) => {
      // Where no school has answered, nobody has taken the place of whom the device knows.
      if (!isRefusal(error)) {
        recordOfToday = today
        if (stored) LocalStore.setValue(STORAGE.USER_CREDENTIALS, stored)
        host.send('sign-in-kept', Boolean(today ?? stored))
      }
      throw error
    })
    keep(record)
    return record
  },

  loginWithToken: (userId: string, deviceId: string, deviceAccessToken: string): Promise<unknown> =>
    signIns.take(() => callTenant('login/submit', { userId, deviceId, deviceAccessToken })),

  /**
   * Signs in with the record that this device has kept, and tells whether that worked. A record that the school refuses
   * is forgotten; one that couldn't be sent is tried again at the next start.
   */
  async signInAgain(): Promise<boolean> {
    // Else whoever comes in the morning to a board that has stayed on would go on as the teacher before.
    if (recordOfToday && !rememberedLogin.isWanted && (await desk.isLeftBehind())) authService.forgetDevice()
    recordOfToday ??= await recordOfDevice()
    const kept = recordOfToday
    host.send('sign-in-kept', kept !== undefined)
    if (!kept) return false
    try {
      await authService.loginWithToken(kept.userLoginId, kept.deviceId, kept.deviceAccessToken)
      return true
    } catch (error) {
      if (isRefusal(error)) authService.forgetDevice()
      else logService.warn('authService -> signInAgain', error)
      return false
    }
  },

  /** Asks a second time when the sign-in has ended meanwhile, as it does while nobody needs the school for long. */
  async whileSignedIn<Data>(ask: () => Promise<Data>): Promise<Data> {
    try {
      return await ask()
    } catch (error) {
      if (!isEndOfSignIn(error) || !(await renewSignIn())) throw error
      // Another sign-in would end this one before the answer.
      return signIns.take(ask)
    }
  },

  /** Keeps what signs this device in again, after a sign-in that didn't go by the password. */
  async keepDevice(): Promise<void> {
    const deviceId = host.info.machineId
    const record = (await callTenant('login/userDeviceToken', { deviceId, deviceName: deviceId })) as SignInRecord
    // On a shared board nobody stays signed in because a colleague wanted to.
    const { loginId } = rememberedLogin
    if (loginId && loginId.toLowerCase() !== record.userLoginId.toLowerCase()) rememberedLogin.isWanted = false
    rememberedLogin.keep(record.userLoginId)
    keep(record)
  },

  /** Whether a sign-in can outlast the shell here. The system may ask for its password first. */
  canKeepDevice(): Promise<boolean> {
    canKeep = LocalStore.canProtect()
    return canKeep
  },

  /** What signs in at the school before is never sent to another one. */
  chooseSchool(tenant: string): void {
    const before = backEndAddress(tenantService.tenant)
    if (restUrl(tenant, '') !== restUrl(before, '')) authService.forgetDevice()
    host.windows.shared.set('tenant', tenant)
    tenantService.tenant = tenant
  },

  /** From now on only a typed sign-in leads in. */
  forgetDevice(): void {
    recordOfToday = undefined
    LocalStore.removeValue(STORAGE.USER_CREDENTIALS)
    host.send('sign-in-kept', false)
  },

  /** Ends a provider's sign-in with the code, or the record, that its page has handed over. */
  async oauthCallback(code: string | SignInRecord | null | undefined, providerId: string): Promise<unknown> {
    const { tenant } = tenantService
    if (!tenant || !code || !providerId) throw new Error('No code, provider, nor tenant was provided')
    if (providerId === OAUTH_PROVIDER_IDS.ADFS && typeof code === 'object') {
      return authService.loginWithToken(code.userLoginId, code.deviceId, code.deviceAccessToken)
    }
    const provider = OAUTH_PROVIDERS[providerId]
    if (!provider) throw new Error(`There is no sign-in provider ${providerId}`)
    return callTenant(`login/oauth/${provider.NAME}/callback`, {
      code,
      callbackUrl: callbackAddress(tenant, provider),
      role: USER_ROLE.STAFF,
      deviceId: host.info.machineId,
    })
  },

  async registerOAuthUser(registration: OAuthRegistration): Promise<unknown> {
    if (!tenantService.tenant || typeof registration !== 'object' || !registration) throw new Error('oauth failed')
    const optIns = [{ optIn: registration.emailOptIn ?? false, optInType: emailOptInType }]
    return callTenant('register/oauth/submit', { ...registration, optIns, role: registration.role || USER_ROLE.STAFF })
  },

  acceptTerms: (sourceSystem = 'Orvanta', sourceVersion = '3.0.0'): Promise<unknown> =>
    callTenant('user/acceptTermsAndConditions', { sourceSystem, sourceVersion }),

  async logout(): Promise<void> {
    const deviceAccessToken = recordOfToday?.deviceAccessToken
    authService.forgetDevice()
    await callTenant('login/logout', { deviceAccessToken }, SHORT_PATIENCE)
    userService.logout()
  },
}

/** What signs this device in again is the wheel's alone, so the pages of other windows ask it. */
function renewSignIn(): Promise<boolean> {
  return host.windowId === 'wheel' ? authService.signInAgain() : signIns.take(() => loginService.signInAgain())
}

/** One that was kept without the wish to be remembered, as earlier versions did, leads nobody in. */
async function recordOfDevice(): Promise<SignInRecord | undefined> {
  const stored = LocalStore.getValue(STORAGE.USER_CREDENTIALS)
  if (!rememberedLogin.isWanted) {
    LocalStore.removeValue(STORAGE.USER_CREDENTIALS)
    return undefined
  }
  const record = await LocalStore.getProtectedValue<SignInRecord>(STORAGE.USER_CREDENTIALS)
  // Somebody else may have signed in while the system asked for its password.
  return LocalStore.getValue(STORAGE.USER_CREDENTIALS) === stored ? record : recordOfToday
}

function keep(record: SignInRecord): void {
  authService.forgetDevice()
  recordOfToday = record
  // Nobody waits for an answer to the system's question, which may lie behind other windows.
  if (rememberedLogin.isWanted) void keepOnDevice(record)
}

async function keepOnDevice(record: SignInRecord): Promise<void> {
  // Whoever has refused to open the key store isn't asked again.
  if ((await canKeep) === false) return
  await LocalStore.setProtectedValue(STORAGE.USER_CREDENTIALS, record, () => recordOfToday === record)
}

async function callTenant(path: string, data?: object, timeoutMs?: number): Promise<unknown> {
  const { tenant } = tenantService
  if (!tenant) throw new Error('Tenant is empty')
  return ajax.post({ url: restUrl(tenant, path), data, timeoutMs })
}
