import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'
import { lang } from '../locale/lang.ts'
import { stringFormat } from '../locale/StringFormatter.ts'
import { showError, showNotice } from '../notices/showNotice.ts'
import { AppRouter } from '../routing/AppRouter.ts'
import { hasError } from '../utils/hasError.ts'
import { post } from './post.ts'

/**
 * Stores a change of something that is open on the page and goes by this id. If its user has deleted that in another
 * window, it is there again with all that it held, and with the change. What a colleague has deleted stays so: then this
 * rejects, as for every other refusal. `pagesLeft` is that of the moment in which the change was wished.
 */
export async function outliveDeletion<Answer>(
  id: string | undefined,
  store: () => Promise<Answer>,
  pagesLeft = AppRouter.pagesLeft,
): Promise<Answer> {
  try {
    return await store()
  } catch (refusal) {
    if (!id || !hasError(refusal, MESSAGE_KEYS.accessDenied)) throw refusal
    // Whoever has left the page has given up what was still on its way.
    if (AppRouter.pagesLeft !== pagesLeft) throw GONE
  }
  const { isRestored, losses } = await post<{ isRestored: boolean; losses: string[] }>('/drive/restore', { id })
  const answer = await store()
  if (isRestored) showNotice({ text: lang.core.restored })
  // Only now, as the change that works at last takes earlier errors off the page.
  const reason = lang.security.errorCodes[SETUP_REFUSALS.gone]
  for (const name of losses) showError(stringFormat(lang.core.labelled, name, reason))
  return answer
}

const GONE = { status: 403, responseJSON: { errorMsgKeys: [SETUP_REFUSALS.gone] } }

export const isGone = (reason: unknown): boolean => hasError(reason, SETUP_REFUSALS.gone)
