import { confirm } from '#drive/details/questions.tsx'
import { explain } from '#foundation/notices/showRefusal.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'

type Texts = Record<'title' | 'msg' | 'yesText' | 'noText', string>

/** After each failure the user gives up with yes, or has it tried again with no or Escape. */
export async function untilDone<Result>(work: () => Promise<Result>, texts: Texts): Promise<Result> {
  for (;;) {
    try {
      return await work()
    } catch (error) {
      // The user has just been asked about it, and has chosen to do nothing.
      if (hasError(error, MESSAGE_KEYS.savedMeanwhile)) throw error
      ErrorLog.warn('ActivityBuilderPage -> untilDone', error)
      if (await confirm({ ...texts, msg: explain(error, texts.msg), isFinal: true })) throw error
    }
  }
}
