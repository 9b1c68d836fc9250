import type { MouseEvent } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { errorKeysOf } from '#foundation/rest/post.ts'
import { SETUP_REFUSALS } from '#tenant-server/contract/setup.ts'
import { Button } from '../buttons/Button.tsx'
import { EmptyState } from './EmptyState.tsx'

/** A search has found nothing. */
export function NoResults({ onClear }: { onClear?: () => void }) {
  const { title, description } = lang.resourceAttachment.resourceList.emptyState
  return (
    <EmptyState wrapperCls="p-icon-search" title={title} description={description}>
      {onClear && <Button text={lang.drive.search.clearBtn} action={onClear} />}
    </EmptyState>
  )
}

/** Stands where a list, or something else, would have been, had the school sent it. */
export function ListFailure({ title, failure, onRetry }: { title?: string; failure?: unknown; onRetry: () => void }) {
  const { list, errors } = lang.drive
  const reasons: Record<string, string> = {
    'error.access.denied': list.deniedDescription,
    [SETUP_REFUSALS.gone]: lang.security.errorCodes[SETUP_REFUSALS.gone],
    'error.web.search.not.available': errors.webSearchNotSetUp,
  }
  const description = reasons[errorKeysOf(failure)[0] ?? ''] ?? list.failedDescription
  const handleRetry = ({ currentTarget }: MouseEvent<HTMLElement>) => {
    // The button is about to go, and what it stands in, such as an overlay, must still hear Escape.
    currentTarget.parentElement?.closest<HTMLElement>('[tabindex]')?.focus({ preventScroll: true })
    onRetry()
  }
  return (
    <div role="alert">
      <EmptyState wrapperCls="p-icon-warning" title={title ?? list.failedTitle} description={description}>
        <Button text={list.retry} action={handleRetry} />
      </EmptyState>
    </div>
  )
}
