/*
 * Keeps the set of ticked questions and whether ticking is switched on. A section has no tick of
 * its own: its state is worked out from its questions at each call. The set may still hold entries
 * that have left the assessment, so the list handed out is filtered against the state's current
 * questions.
 */
import { makeAutoObservable, observable } from 'mobx'
import type { AssessmentMapNode, AssessmentState } from '../store/AssessmentState.ts'
import type { QuestionListEntry } from '../store/QuestionListEntry.ts'

/** The questions that are ticked for one act. A section counts as ticked while all of its questions are. */
export class Multiselection {
  isOn = false
  private readonly ticked = observable.set<QuestionListEntry>(undefined, { deep: false })
  private readonly state: AssessmentState

  constructor(state: AssessmentState) {
    this.state = state
    makeAutoObservable<this, 'ticked' | 'state'>(this, { ticked: false, state: false, has: false }, { autoBind: true })
  }

  /** In the order in which they were ticked. */
  get questions(): QuestionListEntry[] {
    return [...this.ticked].filter((entry) => this.state.questionList.includes(entry))
  }

  has(node: AssessmentMapNode): boolean {
    // An empty list passes this test, so a section without questions counts as ticked, and
    // toggling it changes nothing.
    return questionsOf(node).every((entry) => this.ticked.has(entry))
  }

  toggle(node: AssessmentMapNode): void {
    // Read once before the loop, so that a half-ticked section becomes fully ticked instead of
    // having each question flipped.
    const isTicked = this.has(node)
    for (const entry of questionsOf(node)) this.ticked[isTicked ? 'delete' : 'add'](entry)
  }

  toggleMultiselect(): void {
    this.isOn = !this.isOn
    if (!this.isOn) this.deselectAll()
  }

  selectAll(): void {
    this.isOn = true
    for (const entry of this.state.questionList) this.ticked.add(entry)
  }

  deselectAll(): void {
    this.ticked.clear()
  }
}

const questionsOf = (node: AssessmentMapNode) => (node.nodeType === 'SECTION' ? node.questions : [node])
