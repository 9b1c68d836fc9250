import { restUrl } from '#common/shell/restUrl.ts'
import type { SchoolRequests } from '#main-process/services/schoolRequests.ts'
import { host } from '../host.ts'
import { tenantService } from './tenantService.ts'

const timeoutMs = 5000
const requests = host.service<SchoolRequests>('school-requests')

/** Told to the school with the next ping. */
let LAST_LATENCY: number | '' = ''

/** Measures the way to the school and back. */
export const PingUtil = {
  async ping(callback: (latency: number) => void): Promise<void> {
    const query = new URLSearchParams({
      r: String(Math.random()),
      source: 'desktop',
      version: host.info.version,
      latency: String(LAST_LATENCY),
    })
    const url = `${restUrl(tenantService.tenant, 'request/ping')}?${query}`
    const start = performance.now()
    const isAnswered = await requests.request({ method: 'GET', url, timeoutMs }).then(
      ({ status }) => status === 200,
      () => false,
    )
    LAST_LATENCY = isAnswered ? Math.round(performance.now() - start) : timeoutMs
    callback(LAST_LATENCY)
  },

  /** From 1 for a fast connection down to 0.1. */
  calStrength(latency: number): number {
    const excess = Math.max(0, latency - 128)
    return Math.max(0.1, (1024 - excess) / 1024)
  },
}
