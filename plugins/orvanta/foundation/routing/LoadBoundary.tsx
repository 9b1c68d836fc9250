import { Component, type ReactNode } from 'react'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { LoadFailure } from './LoadFailure.tsx'

/** Keeps what fails inside, such as a piece of code that can't be fetched, from taking the rest of the page away. */
export class LoadBoundary extends Component<{ children: ReactNode }, { error?: unknown }> {
  override state: { error?: unknown } = {}

  static getDerivedStateFromError(error: unknown) {
    return { error: error ?? 'unknown' }
  }

  override componentDidCatch(error: unknown): void {
    ErrorLog.error('LoadBoundary -> draw', error)
  }

  override render(): ReactNode {
    return this.state.error ? <LoadFailure error={this.state.error} /> : this.props.children
  }
}
