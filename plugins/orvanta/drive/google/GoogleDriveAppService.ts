import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { post } from '#foundation/rest/post.ts'
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { RawResource } from '../services/DriveResource.ts'

export interface GoogleDriveEntry {
  /** One of `getSupportedDriveTypes`. */
  objectType: string
  name: string
  /** Without it, the top of the Google drive. */
  googleFolderId?: string
}

const get = <Data>(url: string) => RestClient.get<Data>({ url })

/** The requests of the way in from a teacher's Google Drive. */
export const GoogleDriveAppService = {
  CONST: { DRIVETYPES: { ASSESSMENT: 'assessment', BADGE: 'badge', LEARNINGACTIVITY: 'activity', LESSON: 'lesson' } },

  getFreeSite: () => get<string>('/config/freesite/url'),
  hasValidGoogleAccessToken: () => get<boolean>('/drive/gdriveapp/accesstoken/valid'),
  getGdriveAppKey: () => post<string>('/login/oauth/key', { oauthProvider: 'googledrive', usageType: 'GDRIVEAPP' }),
  getSupportedDriveTypes: () => get<string[]>('/drive/google/file/types'),
  /** The new item lies at the top of the user's drive; its `objectId` opens it in its builder. */
  createGoogleDriveEntry: (entry: GoogleDriveEntry) => post<RawResource>('/drive/google/create', entry),
  registerOAuthUser: (registration: object) => post('/register/oauth/submit', registration),
  /** Another school gets no cookies of ours. */
  checkValidTenant: (address: string) =>
    RestClient.get<boolean>({ url: `${address}/fundara/config/gdriveapp/enabled`, externalService: true }),
  acceptTerms: (sourceSystem: string = PROTOCOL.SOURCE.orvanta, sourceVersion: string = PROTOCOL.VERSION.v3) =>
    post('/user/acceptTermsAndConditions', { sourceSystem, sourceVersion }),
  getGdriveLandingPage: () => get<string>('/drive/google/landing'),
}
