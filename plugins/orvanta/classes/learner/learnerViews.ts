import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { SessionUserToken } from '#presenter/session/SessionUserToken.ts'
import type { QuestionSession } from '#presenter/session/sessionRecords.ts'
import type { LearnerChannelService } from './session/LearnerChannelService.ts'
import type { Place } from './session/LearnerPollService.ts'

export interface LearnerPollProps {
  place: Place
  poll: QuestionSession
  userName: string
}

/** An assessment's delivery settings. */
export interface AssessmentDetails {
  leveled?: boolean
  showAnswerOnIncorrectResponse?: boolean
  showFeedback?: boolean
}

/** A question of an assessment that the authoring application runs. */
export interface ScriboraqActivity {
  questionNumber: number
  status?: 'ANSWERED' | 'SKIPPED'
}

export interface RunningAssessment {
  assessmentToken: string
  studentAssessmentToken?: string
  assessmentDetails?: AssessmentDetails
  sourceSystem: string
  /** The student has begun it before. */
  isResumed?: boolean
  /** The school has ended it. The student may still read the summary. */
  isOver?: boolean
  scriboraqActivities?: ScriboraqActivity[]
}

/** What the page asks of the assessment that it shows. */
export interface AssessmentViewHandle {
  /** As by its Exit: out of the class, or back to it once the student has finished. */
  exit(): unknown
  returnToQuestion?(question: string | number): unknown
}

export interface LearnerAssessmentProps extends RunningAssessment {
  communicator?: LearnerChannelService
  studentId: string
  studentName: string
  userToken?: string
  paused: boolean
  onScriboraqActivitySkipped(questionNumber: number): void
  onScriboraqActivityAnswered(questionNumber: number): void
  onAssessmentFinish(): void
  /** The school has ended it: its time was up, or the teacher has stopped it. */
  onAssessmentEnd(isStopped: boolean): void
  /** The learner leaves the page; the assessment stays open. */
  onExit(): void
  /** The question list can be opened from then on. */
  onDetailsDidLoad(details: AssessmentDetails): void
  onNavigationDidClick(): void
  onDidMount(view: AssessmentViewHandle): void
  onWillUnmount(): void
}

export interface QuestionNavigationProps extends AssessmentDetails {
  scriboraqActivities?: ScriboraqActivity[]
  sourceSystem: string
  studentAssessmentToken?: string
  onCloseDidClick(): void
  onReturnToQuestionDidClick(question: string | number): void
}

export interface NoteEditorOptions {
  sectionId: string | null
  studentEnrolled: boolean | null
  onHide(): void
}

/** For a learner who waits: the first poll then opens at once. */
export const fetchPollView = () => import('./poll/LearnerPollView.tsx')

/** What the learner's page shows of other areas, each fetched when it is first needed. */
export const learnerViews = {
  PollView: lazyPart(fetchPollView),
  AssessmentView: lazyPart(() => import('#question-types/player/AssessmentModeContainer.tsx')),
  QuestionNavigation: lazyPart(() => import('#question-types/player/LearnerQuestionNavigation.tsx')),
  /** Draws the note editor into the holder. The answer destroys it. */
  mountNoteEditor: async (holder: HTMLElement, options: NoteEditorOptions) =>
    (await import('../ui-notebook/editor/NotebookNoteEditor.tsx')).mountNoteEditor(holder, options),
  /** Puts into a notebook what the note editor still holds. */
  storeLeftNotes: async (className?: string) =>
    (await import('../ui-notebook/editor/leftNotes.ts')).storeLeftNotes(className),
  loadEngine: async () =>
    (await import('#assessment/services/AssessmentEngineService.ts')).createStudentEngine(
      () => SessionUserToken.userToken,
    ),
}
