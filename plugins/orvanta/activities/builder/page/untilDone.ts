import { explain } from '#foundation/notices/showRefusal.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { ConfirmWindow } from '#ui-kit/legacy/windows/ConfirmWindow.tsx'

type Texts = Record<'title' | 'msg' | 'yesText' | 'noText', string>

/** After each failure the user gives up with yes, or has it tried again with no or Escape. */
export async function untilDone<Result>(
  work: () => Promise<Result>,
  { title, msg, yesText, noText }: Texts,
): Promise<Result> {
  for (;;) {
    try {
      return await work()
    } catch (error) {
      // The user has just been asked about it, and has chosen to do nothing.
      if (hasError(error, MESSAGE_KEYS.savedMeanwhile)) throw error
      ErrorLog.warn('ActivityBuilderPage -> untilDone', error)
      const why = explain(error, msg)
      await new Promise<void>((no, giveUp) =>
        ConfirmWindow.show({
          title,
          msg: why,
          yesText,
          noText,
          isFinal: true,
          defaultAction: 'no',
          no,
          yes: () => giveUp(error),
        }),
      )
    }
  }
}
