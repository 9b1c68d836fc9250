import { RestClient } from './RestClient.ts'
import type { RestEnvelope } from './RestEnvelope.ts'

/** Posts and gives the answer's data. */
export function post<Data = unknown>(url: string, body: unknown, headers?: Record<string, string>): Promise<Data> {
  return RestClient.handle<Data>({ url, data: JSON.stringify(body), headers })
}

/** Posts and gives the whole answer. */
export function postForEnvelope<Data = unknown>(url: string, body: unknown): Promise<RestEnvelope<Data>> {
  return RestClient.handle<Data>({ url, data: JSON.stringify(body) }, true)
}

/** The answer that came with a refusal. */
export function envelopeOf(failure: unknown): RestEnvelope | undefined {
  return (failure as { responseJSON?: RestEnvelope } | undefined)?.responseJSON
}

export const errorKeysOf = (failure: unknown): string[] => envelopeOf(failure)?.errorMsgKeys ?? []
