import type { ReactNode } from 'react'
import { formatScore } from '#classes/class-page/delivered/assignments/assignmentParts.tsx'
import { isTurnedIn } from '#classes/class-page/delivered/assignments/responseStatus.ts'
import type { ResponseRow, TrackerDetails } from '#tenant-server/contract/assignments.ts'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import { type BuilderNode, BuilderTree } from '../../frame/BuilderTree.tsx'
import { StatusTags } from '../Sheet.tsx'

export const DETAILS = 'details'

/** The node of the assignment's details has no row. */
export interface ScoringNode extends BuilderNode {
  row?: ResponseRow
}

/** A delivery's details, and its students, or its groups with their members. */
export class ScoringTree extends BuilderTree<TrackerDetails> {
  override _toNodes({ responses }: TrackerDetails): object[] {
    const toNode = ({ members, ...row }: ResponseRow): object => ({
      id: row.id,
      name: row.name,
      row,
      expanded: true,
      items: members?.map(toNode),
    })
    return [
      { id: DETAILS, name: this.lang.assignment.scoring.assignmentDetailsLabel, icon: 'p-icon-info-circle' },
      ...responses.map(toNode),
    ]
  }

  /** It opens at the first work that waits for its score, or that was turned in where there are no scores. */
  override _autoSelectFirstItem(): void {
    const { scored, responses = [] } = this.entity ?? {}
    this.defaultSelectionItemId ??= responses.find((row) => (scored ? row.isToScore : isTurnedIn(row.status)))?.id
    super._autoSelectFirstItem()
  }

  /** Takes over states and scores, and leaves the selection alone. */
  showRows({ responses }: TrackerDetails): void {
    for (const { members: _, ...row } of responses.flatMap((one) => [one, ...(one.members ?? [])]))
      this.findItemById(row.id)?.set('row', row)
  }

  /** The response before (-1) or after (1) this one. */
  neighbourOf(node: ScoringNode | undefined, step: -1 | 1): ScoringNode | undefined {
    const nodes = ([...this.source.all()] as ScoringNode[]).filter(({ row }) => row)
    return node && nodes[nodes.indexOf(node) + step]
  }

  /** The next work that waits for its score. A group's members have the group's. */
  nextToScore(node: ScoringNode): ScoringNode | undefined {
    const works = this.source.items as ScoringNode[]
    const work = this.source.parentOf(node) ?? node
    return works.slice(works.indexOf(work) + 1).find(({ row }) => row?.isToScore)
  }

  override _nodeTemplate(node: ScoringNode): ReactNode {
    const { row } = node
    if (!row) return super._nodeTemplate(node)
    const score = formatScore(row.totalScore, this.entity?.score)
    return (
      <span className="ov-response-row">
        <CutName name={row.name} />
        {score && <b className="ov-num">{score}</b>}
        {!this.source.parentOf(node) && (
          <span className="ov-sheet__line">
            <StatusTags {...row} />
          </span>
        )}
      </span>
    )
  }
}
