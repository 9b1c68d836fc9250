/*
 * Draws one sample under its name, with a list of the calls its callbacks have received. The
 * sample gets a log function and asks it for named callbacks; each call becomes a line of text
 * through describe and goes into the section's state. Guard stands around the sample alone, so the
 * heading and the calls stay when the sample fails to render.
 */
import { Component, type ReactNode, useCallback, useState } from 'react'
import type { Log, Sample } from './gallery.ts'

const KEPT_CALLS = 8

/** One element with the calls that it made, newest last. */
export function Section({ name, sample: SampleOf }: { name: string; sample: Sample }) {
  const [calls, setCalls] = useState<string[]>([])
  // Stays the same function from render to render, though each logged call draws the section
  // again. A ninth call pushes out the first.
  const log: Log = useCallback(
    (callback) =>
      (...args) =>
        setCalls((earlier) => [...earlier, `${callback}(${args.map(describe).join(', ')})`].slice(-KEPT_CALLS)),
    [],
  )
  return (
    <section className="ov-card gallery-section" data-kit={name} id={name}>
      <h2>{name}</h2>
      <div className="gallery-sample">
        <Guard>
          <SampleOf log={log} />
        </Guard>
      </div>
      <pre className="gallery-calls">
        <code>{calls.join('\n')}</code>
      </pre>
    </section>
  )
}

/** A broken element must not take the others with it. */
class Guard extends Component<{ children: ReactNode }, { error?: Error }> {
  override state: { error?: Error } = {}

  static getDerivedStateFromError(error: Error) {
    return { error }
  }

  override render() {
    return this.state.error ? <p className="alert alert-danger">{String(this.state.error)}</p> : this.props.children
  }
}

/**
 * Events are named before JSON.stringify sees them, as their links to the page's nodes can run in
 * circles. It answers undefined for undefined, hence String at the end.
 */
function describe(value: unknown): string {
  if (value instanceof Component) return value.constructor.name
  if (value instanceof FileList) return `${value.length} files`
  if (typeof value === 'object' && value && 'nativeEvent' in value) return 'event'
  if (value instanceof Event) return 'event'
  return JSON.stringify(value, (_, inner) => (typeof inner === 'function' ? 'function' : inner)) ?? String(value)
}
