import { type CopyJob, OrderService } from '../orders/OrderService.ts'

const INTERVAL = 300
const MOST_REQUESTS = 200

/** What a job has put into the user's drive, once it has. */
export async function awaitCopy(jobId: string): Promise<CopyJob> {
  for (let requests = 0; requests < MOST_REQUESTS; requests++) {
    const { data: job } = await OrderService.findJobDetail(jobId)
    if (job?.categoryObjectId) return job
    if (job?.status !== 'running') break
    await new Promise((resolve) => setTimeout(resolve, INTERVAL))
  }
  throw new Error(`The job ${jobId} has made no copy.`)
}
