/*
 * Chooses between the content, a spinner and a failure message for anything fetched with
 * useLoaded. The message layout is a component of its own, which other views use for their empty
 * states.
 */
import type { ReactNode } from 'react'
import type { Loaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'

interface ReportContentViewProps<Value> {
  loaded: Loaded<Value>
  failureText?: string
  children: (value: Value) => ReactNode
}

/** Shows what a report has fetched once it is there, or why it isn't. */
export function ReportContentView<Value>({ loaded, failureText, children }: ReportContentViewProps<Value>) {
  const { value, hasFailed, failure, reload } = loaded
  const { reportDataFailed, refusedDesc } = lang.report.messages
  // The value is checked before the failure, so content that is there stays even if a later load
  // fails. Only undefined counts as not loaded; null or an empty list goes to the children.
  if (value !== undefined) return children(value)
  if (!hasFailed)
    return (
      <div className="ov-report-waiting" aria-busy>
        <Spinner />
      </div>
    )
  // Trying again wouldn't change a refusal, so a 403 gets an explanation in place of the retry
  // button.
  const isRefused = failure instanceof FailedRequest && failure.status === 403
  return (
    <div role="alert">
      <ReportMessage icon="p-icon-warning" title={failureText ?? reportDataFailed} text={isRefused ? refusedDesc : ''}>
        {!isRefused && <Button text={lang.core.loadFailure.retry} action={reload} />}
      </ReportMessage>
    </div>
  )
}

interface ReportMessageProps {
  icon: string
  title: string
  text?: string
  children?: ReactNode
}

/**
 * An empty text leaves out its paragraph, which the failure message above relies on.
 */
export function ReportMessage({ icon, title, text, children }: ReportMessageProps) {
  return (
    <div className="empty-state">
      <span className={icon} aria-hidden="true" />
      <h2>{title}</h2>
      {text && <p>{text}</p>}
      {children}
    </div>
  )
}
