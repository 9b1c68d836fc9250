/*
 * Reads the job statuses, each with an id and a name.
 */
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { Named } from '#tenant-server/contract/setup.ts'

export const JobStatusService = {
  getJobStatus: () => RestClient.get<Named[]>({ url: '/job/status' }, true),
}
