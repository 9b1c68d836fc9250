/*
 * Reads the questions of a source and lists them by section, each passage above the questions that
 * use it. `load` clears the state, fetches, and sets either the sections or a retry function;
 * `_tplContent` draws a spinner, a failure, an empty state or the list from those two fields
 * alone. Copies made for a student are drawn as the learner sees them, with input off, and the
 * others as the teacher's read-only view with keys.
 */
import type { ReactNode } from 'react'
import { ActivityController } from '#assessment/services/ActivityController.ts'
import { AssessmentController } from '#assessment/services/AssessmentController.ts'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { StudentQuestion } from '../rules/StudentQuestion.ts'
import { LearnerQuestionView } from './LearnerQuestionView.tsx'
import { PassageView } from './learner/PassageView.tsx'
import { createAssessmentQuestion } from './QuestionTypeRegistry.tsx'

interface Section {
  title?: string
  activities?: StudentQuestion[]
}

/** An assessment, whole or by its id, or an item bank. */
export interface QuestionSource {
  id: string
  objectType?: string
  assessmentSections?: Section[]
}

/** The tab of a preview that lists the questions of an assessment or of an item bank, with their keys where they came along. */
export class AssessmentQuestionsTab extends LegacyView {
  /**
   * `undefined` means still loading, while a list without questions means that loading is done and
   * found none.
   */
  declare sections: Section[] | undefined
  /** Set when loading has failed. */
  declare retry: (() => void) | undefined
  declare private reads: NewestRead

  override init(options: object): void {
    // The fields above are only declared, so their starting values come from here. The options are
    // spread last and may replace them.
    super.init({ sections: undefined, retry: undefined, ...options })
    this.reads = new NewestRead()
  }

  /** Only an assessment comes with a source type. */
  override async load(source: QuestionSource, sourceType?: string): Promise<void> {
    // Both fields are cleared first. A `retry` left over from an earlier failure would hide the
    // spinner and then the loaded questions, as it is looked at first when drawing.
    this.set('sections', undefined)
    this.set('retry', undefined)
    try {
      const read = await this.reads.run(() => readSections(source, sourceType))
      // When `run` gives nothing back, the sections stay as they are.
      if (read) this.set('sections', read.answer)
    } catch (error) {
      ErrorLog.warn('AssessmentQuestionsTab -> load', error)
      // Holds on to the arguments of the failed call, so that pressing the button repeats the same
      // request.
      this.set('retry', () => this.load(source, sourceType))
    }
  }

  override _tplContent(): ReactNode {
    const { sections, retry } = this
    const texts = lang.assessmentQuestion
    if (retry) return <ListFailure title={texts.loadFailed} onRetry={retry} />
    if (!sections) return <LoadingSpinner />
    // Sections without questions are dropped, title included, so the first question can serve as
    // the key of its section below.
    const filled = sections.filter(({ activities }) => activities?.length)
    if (filled.length === 0) return <EmptyState title={texts.noQuestions} description="" />
    return (
      <div className="ov-question-sheet">
        {filled.map((section) => (
          <SectionView key={section.activities?.[0]?.id} {...section} />
        ))}
      </div>
    )
  }
}

export default AssessmentQuestionsTab

function SectionView({ title, activities = [] }: Section) {
  return (
    <>
      {title && <h3>{title}</h3>}
      <ol className="ov-question-sheet">
        {activities.map((questionData, index) => {
          const View = createAssessmentQuestion(questionData.activityType?.id)
          const { id, passage } = questionData
          // The passage is compared with that of the question just before. Three questions in a
          // row on one passage show it once, but it is shown again if it returns after another.
          // The learner view below is given none, or the passage would stand there twice.
          const hasNewPassage = passage?.id && passage.id !== activities[index - 1]?.passage?.id
          return (
            <li key={id}>
              {hasNewPassage && <PassageView passage={passage} />}
              {questionData.isStudentCopy ? (
                <LearnerQuestionView questionData={{ ...questionData, passage: undefined }} inputEnabled={false} />
              ) : (
                <View question={{ questionData, questionNumber: index + 1 }} showAnswerKeys />
              )}
            </li>
          )
        })}
      </ol>
    </>
  )
}

async function readSections(source: QuestionSource, sourceType?: string): Promise<Section[]> {
  if (source.assessmentSections) return source.assessmentSections
  // If there is an `objectType`, it decides alone. Only without one does a given `sourceType` mean
  // an assessment, and what is left is read as an item bank.
  if (source.objectType ? source.objectType === 'ASSESSMENT' : sourceType)
    return (await AssessmentController.fullyLoadedAssessment(source.id)).data.assessmentSections
  const { data } = await ActivityController.findBySource({ sourceId: source.id, sourceType: 'ACTIVITYBANK' })
  // A bank has no sections, so its questions become one without a title.
  return [{ activities: data }]
}
