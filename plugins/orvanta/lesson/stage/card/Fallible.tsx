import { Component, type ReactNode, Suspense } from 'react'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

interface FallibleProps {
  /** What is drawn. When it is another, drawing is tried again. */
  record: unknown
  fallback: () => ReactNode
  children: ReactNode
}

/** Keeps what goes wrong in one part of a card, or is still being fetched for it, from the rest. */
export class Fallible extends Component<FallibleProps, { record?: unknown; hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromProps({ record }: FallibleProps, state: { record?: unknown }) {
    return record === state.record ? null : { record, hasFailed: false }
  }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidCatch(error: unknown): void {
    ErrorLog.error('Card -> draw', error)
  }

  override render(): ReactNode {
    const { fallback, children } = this.props
    if (this.state.hasFailed) return fallback()
    return <Suspense fallback={<span hidden data-unfinished />}>{children}</Suspense>
  }
}
