import { setTimeout as sleep } from 'node:timers/promises'
import { z } from 'zod'
import { envelope } from '../http/envelope.ts'
import { line } from '../http/fields.ts'
import { type Resource, resource } from '../http/resource.ts'
import type { Log } from '../Log.ts'

interface Plan {
  path: string
  /** How many more requests it touches. */
  times: number
  delay: number
  failure?: { status: number; body: unknown }
}

/** What scenarios do to a server to see how pages take it. Only a server that is started with them has them. */
export class DevelopmentControls {
  private plans: Plan[] = []

  /** Holds a request back as planned, and gives the failure that it shall get instead of its answer. */
  readonly intervene = async (path: string): Promise<Plan['failure']> => {
    const plan = this.plans.find((entry) => entry.path === path)
    if (!plan) return undefined
    plan.times -= 1
    if (plan.times <= 0) this.plans = this.plans.filter((entry) => entry !== plan)
    await sleep(plan.delay)
    return plan.failure
  }

  routes(log: Log): Resource {
    return resource({
      'GET /log': { access: 'public', answer: () => log.lines },
      'POST /expire': { access: 'public', answer: ({ db }) => db.run('DELETE FROM session') },
      'POST /fail': {
        access: 'public',
        body: { path: line, status: z.number().optional(), body: z.unknown().optional(), times: z.number().optional() },
        answer: ({ body: { path, status = 500, body = envelope(null), times = 1 } }) => {
          this.plans.push({ path, times, delay: 0, failure: { status, body } })
        },
      },
      'POST /delay': {
        access: 'public',
        body: { path: line, milliseconds: z.number(), times: z.number().optional() },
        answer: ({ body: { path, milliseconds, times = 1 } }) => {
          this.plans.push({ path, times, delay: milliseconds })
        },
      },
      'POST /drop-bus': { access: 'public', answer: ({ bus }) => bus.cut() },
    })
  }
}
