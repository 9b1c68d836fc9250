import { FetchClient } from '#foundation/rest/FetchClient.ts'

/** The data centres by their host names; the school's own is flagged. */
export interface Region {
  json: { data?: Record<string, boolean> }
}

const NAMES = { '.com': 'North America', '.co.uk': 'Europe', '.sg': 'Asia' }

export const DatacenterService = {
  getRegion: async (): Promise<Region> => ({
    json: await FetchClient.get<Record<string, boolean>>('config/region/datacenters'),
  }),
}

/** None for a host that is in no known region. */
export function nameOfRegion(region?: Region): string | undefined {
  const [host = ''] = Object.entries(region?.json.data ?? {}).findLast(([, isOwn]) => isOwn === true) ?? []
  return Object.entries(NAMES).find(([ending]) => host.slice(-7).includes(ending))?.[1]
}
