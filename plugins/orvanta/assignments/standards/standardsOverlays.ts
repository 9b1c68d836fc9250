/*
 * Builds the search and the review as overlay stacks, each around its first panel. The panels that
 * open later are prompted from that one.
 */
import type { StandardsAttachResult } from '#foundation/records/Standard.ts'
import { OverlayStack } from './OverlayStack.ts'
import { StandardDetailPanel } from './StandardDetailPanel.tsx'
import { StandardsSearchPanel } from './StandardsSearchPanel.tsx'

type SearchOptions = Pick<StandardsSearchPanel, 'preSelectedIds' | 'maxSelectedItems'>

/** The search with its results and reviews, as one panel. */
export function createSearch(options: SearchOptions, onAttach: (result: StandardsAttachResult) => void): OverlayStack {
  // Listening to the first panel is enough, because it repeats what its results attach.
  const first = new StandardsSearchPanel(options)
  first.bind(first.EVENTS.STANDARDS_ATTACHING, onAttach)
  return new OverlayStack({ first })
}

export function createReview(id: string): OverlayStack {
  return new OverlayStack({ first: new StandardDetailPanel({ id }) })
}
