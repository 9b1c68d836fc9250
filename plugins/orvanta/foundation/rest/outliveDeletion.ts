import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'
import { lang } from '../locale/lang.ts'
import { stringFormat } from '../locale/StringFormatter.ts'
import { showError, showNotice } from '../notices/showNotice.ts'
import { AppRouter } from '../routing/AppRouter.ts'
import { hasError } from '../utils/hasError.ts'
import { post } from './post.ts'

interface Page {
  /** The stored parts of it that the page has open, such as questions. */
  parts?: readonly string[]
  /** That of the moment in which the change was wished. */
  pagesLeft?: number
}

/** What the school says of something that refuses a change. */
interface State {
  isRestored: boolean
  losses: string[]
  /** Of the named parts. */
  gone?: string[]
}

/**
 * Stores a change of something that is open on the page and goes by this id. If its user has deleted that in another
 * window, it is there again with all that it held, and with the change. What a colleague has deleted stays so: then this
 * rejects, as for every other refusal. If only parts of it are gone, it rejects with `PartsGone`.
 */
export async function outliveDeletion<Answer>(
  id: string | undefined,
  store: () => Promise<Answer>,
  { parts, pagesLeft = AppRouter.pagesLeft }: Page = {},
): Promise<Answer> {
  try {
    return await store()
  } catch (refusal) {
    if (!id || !hasError(refusal, MESSAGE_KEYS.accessDenied)) throw refusal
    // Whoever has left the page has given up what was still on its way.
    if (AppRouter.pagesLeft !== pagesLeft) throw GONE
  }
  const { isRestored, losses, gone } = await post<State>('/drive/restore', { id, parts })
  if (gone?.length) throw new PartsGone(gone)
  const answer = await store()
  if (isRestored) showNotice({ text: lang.core.restored })
  // Only now, as the change that works at last takes earlier errors off the page.
  const reason = lang.security.errorCodes[SETUP_REFUSALS.gone]
  for (const name of losses) showError(stringFormat(lang.core.labelled, name, reason))
  return answer
}

/** The whole is there, but not these parts of it, which have been deleted elsewhere. */
export class PartsGone extends Error {
  readonly ids: ReadonlySet<string>
  readonly responseJSON = { errorMsgKeys: [SETUP_REFUSALS.gone] }

  constructor(ids: readonly string[]) {
    super('Parts have been deleted')
    this.ids = new Set(ids)
  }
}

const GONE = { status: 403, responseJSON: { errorMsgKeys: [SETUP_REFUSALS.gone] } }

export const isGone = (reason: unknown): boolean => hasError(reason, SETUP_REFUSALS.gone)
