import type { LoginWindowService } from '#main-process/windows/login/signInChallenges.ts'
import { host } from '../../host.ts'

/** The pop-up for HTTP sign-ins, which main opens. */
export const SAMLLoginWindow = host.service<LoginWindowService>('login-window')
