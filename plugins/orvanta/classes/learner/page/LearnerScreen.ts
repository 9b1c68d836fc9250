/*
 * Keeps the observable state from which a learner's page is drawn: one main display, at most one
 * side panel, and a few flags. `show` switches the display and ends the loading, while the other
 * methods change the panel, the flags or the running assessment. Values inside `display` are
 * replaced and not edited in place, because the views are told only of a new object.
 */
import { makeAutoObservable, observableRef } from 'mobx'
import { namesOf } from '#foundation/constants/namesOf.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import type { RunningAssessment } from '../learnerViews.ts'

/** @public */
export const PRIMARY_DISPLAY = namesOf('IDLE', 'CARD', 'POLL', 'ASSESSMENT')
export const SECONDARY_DISPLAY = namesOf('NAVIGATION', 'NOTES')

export type SecondaryDisplay = keyof typeof SECONDARY_DISPLAY

export interface IdlePopup {
  headerText?: string
  messageText?: string
  timeIsUp?: boolean
}

export type Display =
  | { kind: 'IDLE'; popup?: IdlePopup }
  /** A card that comes again under another `stamp` is a fresh copy. */
  | { kind: 'CARD'; card: NewCard; stamp: string }
  | { kind: 'POLL'; poll: QuestionSession }
  | { kind: 'ASSESSMENT'; assessment: RunningAssessment }

/** What a learner sees. */
export class LearnerScreen {
  display: Display = { kind: 'IDLE' }
  secondaryDisplay: SecondaryDisplay | undefined = undefined
  loading = true
  paused = false
  /** Why the learner is in the session no more. */
  farewell: 'removed' | 'ended' | undefined = undefined
  /** The school can't be reached, and the page keeps trying. */
  isTrying = false

  constructor() {
    // By reference, only an assignment to `display` counts as a change. Binding lets a view hand
    // over a bare method, such as `closeCollapsible`, as a callback.
    makeAutoObservable(this, { display: observableRef }, { autoBind: true })
  }

  show(display: Display): void {
    this.display = display
    this.loading = false
    // Notes can't stay open beside an assessment, nor the navigation beside anything else. With
    // the notes open, a poll leaves them there and an assessment closes them.
    const misplaced = display.kind === 'ASSESSMENT' ? SECONDARY_DISPLAY.NOTES : SECONDARY_DISPLAY.NAVIGATION
    if (this.secondaryDisplay === misplaced) this.secondaryDisplay = undefined
  }

  set(changes: Partial<Pick<LearnerScreen, 'loading' | 'paused' | 'farewell' | 'isTrying'>>): void {
    Object.assign(this, changes)
  }

  toggleCollapsible(display: SecondaryDisplay): void {
    this.secondaryDisplay = this.secondaryDisplay === display ? undefined : display
  }

  closeCollapsible(): void {
    this.secondaryDisplay = undefined
  }

  /**
   * Does nothing once another display has taken over, so a late callback can't bring an assessment
   * back.
   */
  changeAssessment(changes: Partial<RunningAssessment>): void {
    if (this.display.kind === 'ASSESSMENT')
      this.display = { kind: 'ASSESSMENT', assessment: { ...this.display.assessment, ...changes } }
  }

  /**
   * A question number that isn't in the list leaves each entry as it was.
   */
  markScriboraqActivity(questionNumber: number, status: 'ANSWERED' | 'SKIPPED'): void {
    const known = this.display.kind === 'ASSESSMENT' ? this.display.assessment.scriboraqActivities : undefined
    const marked = known?.map((one) => (one.questionNumber === questionNumber ? { ...one, status } : one))
    this.changeAssessment({ scriboraqActivities: marked })
  }
}
