import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { restUrl } from '#common/shell/restUrl.ts'
import { isRefusal } from '#foundation/rest/request.ts'
import { ajax, readAnswer } from './ajax.ts'
import { authService } from './authService.ts'
import { openEntity } from './openEntity.ts'
import { tenantService } from './tenantService.ts'

export interface EndedJob {
  status: string
  objectId: string
}

const POLL_PAUSE = 1000
const PATIENCE = 2 * 60_000

/** Sends the working copy's file, as it was last saved, to the school. Gives the data of the answer. */
export async function uploadEntity<Data>(kind: EntityKind, containerFolder: string, forDelivery = false) {
  return authService.whileSignedIn(async () => {
    // A school that refuses a file hangs up while it is still coming, and nobody hears why.
    await ajax.post({ url: restUrl(tenantService.tenant, 'login/user') })
    return readAnswer<Data>(await openEntity.upload(kind, containerFolder, forDelivery))
  })
}

/** Rejects when the job fails, and when the school hasn't told its end in time. A question may be lost on its way. */
export async function waitForJob(jobId: string): Promise<EndedJob> {
  const url = restUrl(tenantService.tenant, `job/${encodeURIComponent(jobId)}`)
  for (const end = performance.now() + PATIENCE; performance.now() < end; ) {
    await new Promise((resolve) => setTimeout(resolve, POLL_PAUSE))
    const job = await ajax.get<EndedJob>({ url }).catch((error: unknown) => {
      if (isRefusal(error)) throw error
    })
    if (!job) continue
    const status = job.status.toLowerCase()
    if (status === 'completed') return job
    if (/fail|error/.test(status)) throw new Error(`The school could not store the file: ${JSON.stringify(job)}`)
  }
  throw new Error(`The school has not finished the job ${jobId} in time`)
}
