import './open-failure.css'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'

/** Stands where something couldn't be fetched: it is gone or not the user's, or the server didn't answer. */
export function OpenFailure({ isRefused, onRetry }: { isRefused: boolean; onRetry: () => unknown }) {
  const { description, signedInAs, retry } = lang.core.loadFailure
  return (
    <div role="alert" className="ov-open-failure">
      <EmptyState
        wrapperCls="p-icon-warning"
        title={lang.assignment.frame.openFailed}
        description={isRefused ? lang.drive.details.errors.loadDenied : description}
      >
        {isRefused ? (
          // At a shared device it may be somebody else's.
          <p>{stringFormat(signedInAs, UserStore.userFullname())}</p>
        ) : (
          <Button buttonType={1} text={retry} action={onRetry} />
        )}
      </EmptyState>
    </div>
  )
}
