import { FetchClient } from '#foundation/rest/FetchClient.ts'
import type { OAuthRegistration } from './OAuthRegisterView.tsx'
import type { ExchangeResult } from './providers/CodeExchangeServer.ts'

/** Makes an account from what a provider told of somebody, and signs in with it. */
export async function registerOAuthUser({ emailOptIn, oAuthData }: OAuthRegistration, role: string) {
  const optIns = [{ optIn: emailOptIn, optInType: { code: 'EMAILTIPS' } }]
  const body = { ...oAuthData, optIns, role, emailOptIn }
  const { data } = await FetchClient.post<ExchangeResult>('register/oauth/submit', body, { care: 'signing-in' })
  return data
}
