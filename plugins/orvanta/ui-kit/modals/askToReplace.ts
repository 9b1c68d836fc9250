import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { giveUpKept } from '#foundation/rest/laterSaves.ts'
import { reloadPage } from '#foundation/routing/guardLeaving.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { LaterSave } from '#tenant-server/contract/paths.ts'
import { ask } from './ask.tsx'

/**
 * Tells who has saved another version meanwhile. True when the user's own is to take its place. For the other one the
 * page is loaded afresh; until the user has chosen, what they have written stays.
 */
export async function askToReplace({ lastUpdatedOn, lastUpdatedBy }: LaterSave): Promise<boolean> {
  const { title, message, useTheirs, useMine } = lang.core.laterSave
  const body = lastUpdatedBy
    ? stringFormat(message, lastUpdatedBy, DateFormatter.format(lastUpdatedOn, 'FROM_NOW'))
    : lang.security.errorCodes['error.saved.meanwhile']
  const answers = [
    { id: 'none', text: lang.elementModal.cancelLabel },
    { id: 'theirs', text: useTheirs },
    { id: 'mine', text: useMine, buttonType: 1 as const },
  ]
  const answer = await ask({ title, body, answers, defaultAnswer: 'none' }).answer
  if (answer !== 'theirs') return answer === 'mine'
  giveUpKept()
  reloadPage()
  // Nobody has to hear that the save has failed.
  return new Promise(() => {})
}
