import type { BuilderCommand } from '#common/shell/BUILDER_COMMANDS.ts'
import type { Messages } from '#common/shell/messages.ts'
import { host } from '../host.ts'

type Outcome = BuilderCommand['success'] | BuilderCommand['failure']

/**
 * Sends a request and waits for the first answer of one of its outcomes. Answers carry no mark of their request, so
 * all who wait for the same outcome get the same answer.
 */
export function callbackPromise<Result>(
  request: 'builder-command',
  answers: 'builder-answer',
  generalFailure: string | undefined,
  content: Messages['builder-command'][0],
  success: Outcome,
  failure: Outcome,
  timeoutMs?: number,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const end = () => {
      clearTimeout(timer)
      host.off(answers, receive)
    }
    const receive = ({ eventType, eventData }: Messages['builder-answer'][0]) => {
      const isFailure = eventType === failure || (generalFailure !== undefined && eventType === generalFailure)
      if (eventType !== success && !isFailure) return
      end()
      if (isFailure) reject(eventData)
      else resolve(eventData as Result)
    }
    host.on(answers, receive)
    if (timeoutMs !== undefined)
      timer = setTimeout(() => {
        end()
        reject({ error: 'NO_ANSWER' })
      }, timeoutMs)
    host.send(request, content)
  })
}
