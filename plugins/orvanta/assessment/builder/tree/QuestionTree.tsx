/*
 * Draws the tree with every question as a full card, a header for each section and a footer with
 * buttons after its questions. Without sections an empty state takes the tree's place. The row
 * component only sorts by `nodeType` and hands the store entry, not the tree item, to the
 * component for that kind.
 */
import { lang } from '#foundation/locale/lang.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import type { BuilderPage } from '../page/BuilderPage.ts'
import { BuilderTree, type RowProps } from './BuilderTree.tsx'
import { QuestionTreeNode } from './QuestionTreeNode.tsx'
import { SectionFooter } from './SectionFooter.tsx'
import { SectionTreeNode } from './SectionTreeNode.tsx'

/** All questions in full: the current one to be edited, the others to be read. */
export function QuestionTree({ page }: { page: BuilderPage }) {
  const label = lang.assessmentBuilder.builderSummary.questionTitle
  if (page.store.sections.length === 0) return <EmptyState {...lang.assessmentBuilder.noCards} />
  return <BuilderTree page={page} label={label} wrapperCls="ab-tree" withFooters Row={AssessmentTreeNode} />
}

function AssessmentTreeNode({ node, ...row }: RowProps) {
  const { page } = row
  if (node.nodeType === 'QUESTION') return <QuestionTreeNode {...row} node={node.entry} />
  if (node.nodeType === 'SECTION') return <SectionTreeNode {...row} node={node.entry} />
  // What remains is a footer. Its entry is the section it closes, so both buttons act on that
  // section, whichever one is current.
  return (
    <div className="ab-row list-item section-footer">
      <SectionFooter
        disableImport={page.isLocalApp}
        onAddQuestionDidClick={() => page.store.addActivity(node.entry)}
        onImportQuestionsDidClick={() => page.openImport(node.entry)}
      />
    </div>
  )
}
