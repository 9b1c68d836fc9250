/*
 * Shows an alert with a warning and a retry button, which leaves the fetching to the caller's
 * onRetry.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'

/** Stands in the place of what couldn't be fetched. */
export function LoadFailed({ title, onRetry }: { title?: string; onRetry: () => unknown }) {
  // These two texts are the same for all callers. Only the title can be replaced, and the product
  // list's stands in when none is given.
  const { failedDescription, retry } = lang.drive.list
  return (
    <div role="alert">
      <EmptyState
        wrapperCls="p-icon-warning"
        title={title ?? lang.storefront.productList.loadFailed}
        description={failedDescription}
      >
        <Button text={retry} action={() => onRetry()} />
      </EmptyState>
    </div>
  )
}
