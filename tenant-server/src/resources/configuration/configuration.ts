import { COLLABORATION_ROOT } from '../../../contract/paths.ts'
import { resource } from '../../http/resource.ts'
import { describeAdfs } from '../authProviders/adfsSignIn.ts'
import { signInProvidersOf } from '../authProviders/storedProviders.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'
import { describeProviders } from '../signInProviders/SignInProvider.ts'
import { offeredFeatures } from './features.ts'
import { findSchool } from './school.ts'
import { findStudentAddress } from './studentAddress.ts'

/** What clients ask about the school before anybody has signed in. */
export const configuration = resource({
  'POST /config/findTenantFeatureDetails': {
    access: 'public',
    answer: ({ db, origin, settings }) => {
      const { id, name } = findSchool(db)
      return {
        id,
        tenantName: name,
        displayName: name,
        ...findStudentAddress(origin, settings),
        features: offeredFeatures(settings),
        // Absolute, because the clients take a path for one of the REST calls.
        collabUrl: `${origin}${COLLABORATION_ROOT}`,
        sockJSProtocols: ['websocket', 'xhr-streaming', 'xhr-polling'],
        pingInterval: 3000,
        netcheckTimeout: 5000,
        dotCMSbaseURL: origin,
        marketplaceUrl: origin,
        videoProvider: 'YouTube',
        parentAppUrl: settings.parentAppUrl,
        classVideoUrl: settings.classVideoUrl,
        recaptchaClientKey: settings.recaptcha?.siteKey,
        tenantConfigSubjects: SUBJECT_LIST.map((subject, sortSeq) => ({
          id: subject.id,
          name: subject.title,
          sortSeq,
        })),
      }
    },
  },
  /** The school that the desktop shell suggests to a teacher who hasn't chosen one: this one. */
  'GET /config/freesite/url': { access: 'public', answer: ({ origin }) => origin },
  /** A school has one data centre: this server. */
  'GET /config/region/datacenters': {
    access: 'signed-in',
    answer: ({ origin, settings }) => ({ [new URL(settings.publicUrl ?? origin).hostname]: true }),
  },
  'GET /config/security': {
    access: 'public',
    answer: (call) => ({ securityDetails: [...describeProviders(signInProvidersOf(call)), ...describeAdfs(call)] }),
  },
})
