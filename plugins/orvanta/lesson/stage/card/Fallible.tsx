import { Component, type ReactNode, Suspense } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

interface FallibleProps {
  /** What is drawn. When it is another, drawing is tried again. */
  record: unknown
  fallback: () => ReactNode
  children: ReactNode
}

/** Why records can't be drawn, until their placeholders are shown. */
const failures = new WeakMap<object, unknown>()

/** Keeps what goes wrong in one part of a card, or is still being fetched for it, from the rest. */
export class Fallible extends Component<FallibleProps, { record?: unknown; hasFailed: boolean; error?: unknown }> {
  override state = { hasFailed: false, error: undefined }
  private isShown = false

  static getDerivedStateFromProps({ record }: FallibleProps, state: { record?: unknown }) {
    return record === state.record ? null : { record, hasFailed: false }
  }

  static getDerivedStateFromError(error: unknown) {
    return { hasFailed: true, error }
  }

  override componentDidCatch(error: unknown): void {
    this.isShown = true
    failures.delete(Object(this.props.record))
    ErrorLog.error('Card -> draw', error)
  }

  override render(): ReactNode {
    const { record, fallback, children } = this.props
    const key = Object(record)
    if (this.state.hasFailed) {
      if (!this.isShown) failures.set(key, this.state.error)
      return fallback()
    }
    const content = failures.has(key) ? <Failure error={failures.get(key)} /> : children
    return <Suspense fallback={<span hidden data-unfinished />}>{content}</Suspense>
  }
}

/**
 * Fails as before. React repeats a drawing in which anything has failed, and looks long for the place of each new error: a card
 * with thousands of broken records would hold its page up for half a minute.
 */
function Failure({ error }: { error: unknown }): ReactNode {
  throw error
}
