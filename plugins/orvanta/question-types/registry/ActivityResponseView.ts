import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import type { Answer } from '../rules/Answer.ts'

export interface ResponseEnvelope {
  data: Answer & {
    /** Milliseconds from `startTime` until the answer was taken. */
    responseTime: number
    startTime: number
  }
}

/** The base of a view from which its holder takes an answer. */
export class ActivityResponseView<Props, State> extends BaseComponent<Props, State> {
  /** Empty while there is nothing to send. */
  response: { data?: Answer } = {}
  startTime = Date.now()

  /** With `force` there is an envelope even without an answer, as skipping needs one. */
  getResponse(force: true): ResponseEnvelope
  getResponse(force?: boolean): ResponseEnvelope | false
  getResponse(force = false): ResponseEnvelope | false {
    const { response, startTime } = this
    if (!force && !response.data) return false
    return { data: { ...response.data, responseTime: Date.now() - startTime, startTime } }
  }
}
