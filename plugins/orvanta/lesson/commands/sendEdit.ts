import { lang } from '#foundation/locale/lang.ts'
import { showError, showNotice } from '#foundation/notices/showNotice.ts'
import { reasonOf } from '#foundation/notices/showRefusal.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import type { EditEvent } from '../editing/EditEvent.ts'

export type EditHandler = (event: EditEvent) => unknown

/** Where a view's edits go: in the end, to the editing controller of its lesson. */
export interface EditHandlers {
  onCardEvent?: EditHandler
  onComponentEvent?: EditHandler
}

/** Hands an edit to its receiver for a view that needs no result. A refusal is shown as a notice. */
export async function sendEdit(handler: EditHandler | undefined, event: EditEvent): Promise<void> {
  try {
    await handler?.(event)
  } catch (failure) {
    showRefusal(failure)
  }
}

/** The controller refuses with a text for the teacher, and the server with its messages; anything else is a fault. */
export function showRefusal(failure: unknown): void {
  const told = failure instanceof FailedRequest ? failure.responseJSON?.errorMsgKeys?.[0] : failure
  const text = typeof told === 'string' && reasonOf(told)
  if (text) showNotice({ type: 'warning', text, timeout: 5000 })
  else {
    ErrorLog.error('showRefusal', failure)
    showError(lang.core.errors.serverError)
  }
}
