/*
 * Turns the store's sections into tree items and translates a drag in that tree into the entry the
 * moved one is to follow. Both the drop check and the target rest on the row directly above the
 * drop position. Items are made anew on each call, so rows are matched by id and not by identity.
 */
import { otherRows, rowsOf, type TreeMove } from '#ui-kit/elements/tree/treeMoves.ts'
import type { AssessmentMapNode, AssessmentState } from '../store/AssessmentState.ts'
import type { QuestionListEntry } from '../store/QuestionListEntry.ts'
import type { SectionEntry } from '../store/SectionEntry.ts'

/** A row of the builder's trees. It holds nothing that typing or saving changes. */
export type AssessmentTreeItem = { id: string; expanded?: boolean; children?: AssessmentTreeItem[] } & (
  | { nodeType: 'SECTION' | 'SECTION_FOOTER'; entry: SectionEntry }
  | { nodeType: 'QUESTION'; entry: QuestionListEntry }
)

export type Move = TreeMove<AssessmentTreeItem>

export function assessmentTree({ sections }: AssessmentState, withFooters = false): AssessmentTreeItem[] {
  return sections.map((section) => {
    const children: AssessmentTreeItem[] = section.questions.map((entry) => ({
      id: entry.key,
      nodeType: 'QUESTION',
      entry,
    }))
    // The footer shares its section's entry, so it needs the suffix to have an id of its own.
    if (withFooters) children.push({ id: `${section.key}-footer`, nodeType: 'SECTION_FOOTER', entry: section })
    return { id: section.key, nodeType: 'SECTION', entry: section, expanded: section.expanded, children }
  })
}

/** Sections go between sections, and questions into them. */
export function canDrop(tree: AssessmentTreeItem[], move: Move): boolean {
  if (move.node.nodeType === 'SECTION') return move.nextParent === null
  // Directly below the section's header is allowed, which makes the question the first one; below
  // the footer is not.
  return move.nextParent !== null && findAbove(tree, move)?.nodeType !== 'SECTION_FOOTER'
}

/** What the moved row is to follow. */
export function findTarget(tree: AssessmentTreeItem[], move: Move): AssessmentMapNode | undefined {
  // For a section this may be the last question of the section above it. A footer yields its
  // section.
  return findAbove(tree, move)?.entry
}

function findAbove(tree: AssessmentTreeItem[], { node, nextTreeIndex }: Move): AssessmentTreeItem | undefined {
  const rows = rowsOf(tree)
  // The move may carry an item of an earlier tree, so its counterpart in this one is looked up.
  const moved = rows.find((row) => row.node.id === node.id)?.node ?? node
  // The index counts without the moved row. With S, A, B, C and A dropped at 2, the others are S,
  // B, C, and A follows B. Index 0 gives undefined: nothing is above.
  return otherRows(rows, moved)[nextTreeIndex - 1]?.node
}
