import type { RestEnvelope } from '#foundation/rest/RestEnvelope.ts'
import type { LoginOptions } from './Accretion.ts'
import { AccretionFactory } from './AccretionFactory.ts'
import { CodeExchangeServer, type ExchangeResult } from './providers/CodeExchangeServer.ts'

/** The one way of signing in at a provider. */
export const BrokeredLogin = {
  /** Gives the back-end's answer to the provider's code. With `redirect` the page leaves for the provider instead. */
  async login(
    name: string,
    options?: LoginOptions,
    redirect = false,
  ): Promise<RestEnvelope<ExchangeResult> | undefined> {
    const provider = await new AccretionFactory().make(name, options)
    const code = await provider.vowSession(redirect)
    return new CodeExchangeServer(provider.accretion).vowSession(code)
  },
}
