import { RestClient } from '../rest/RestClient.ts'
import type { RefCode } from './RefCodeService.ts'

/** The states or regions of countries, each country's asked for once. */
export class CountryStates {
  readonly cachedStates: Record<string, RefCode[]> = {}

  async getStates(countryId: string): Promise<RefCode[]> {
    const cached = this.cachedStates[countryId]
    if (cached) return cached
    const url = `/state/country/${encodeURIComponent(countryId)}/list`
    const states = await RestClient.handle<RefCode[]>({ url, type: 'GET' })
    this.cachedStates[countryId] = states
    return states
  }

  /** True until the back-end has said otherwise. */
  countryHasStates(countryId: string): boolean {
    return this.cachedStates[countryId]?.length !== 0
  }
}

export const StatesService = new CountryStates()
