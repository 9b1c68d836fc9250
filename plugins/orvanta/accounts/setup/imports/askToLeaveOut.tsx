/*
 * Asks in a modal whether to import a file without its unknown columns, showing these next to the
 * known ones.
 */
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ask } from '#ui-kit/modals/ask.tsx'
import { USER_COLUMNS } from './userTemplate.ts'

/** Whether a file of accounts is imported without the columns that the school doesn't know. */
export async function askToLeaveOut(fileName: string, columns: readonly string[]): Promise<boolean> {
  const { title, msg, known, leaveOut } = lang.config.uploader.unknown
  // Cancel is the default, so leaving columns out takes a deliberate choice.
  const answer = await ask({
    title,
    defaultAnswer: 'cancel',
    answers: [
      { id: 'cancel', text: lang.config.actions.cancel },
      { id: 'leaveOut', text: leaveOut, buttonType: 1 },
    ],
    body: (
      <>
        <p>{stringFormat(msg, fileName)}</p>
        <p>
          <b>{listNames(columns)}</b>
        </p>
        <p>{stringFormat(known, listNames(Object.values(USER_COLUMNS)))}</p>
      </>
    ),
  }).answer
  // Compares with the one agreeing answer, so that whatever else the modal gives counts as a no.
  return answer === 'leaveOut'
}
