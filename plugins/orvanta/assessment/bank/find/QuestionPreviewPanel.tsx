/*
 * Loads one question by its id and shows it read-only, under a few facts about where it lies, its
 * date, type and subject. The first drawing starts the load, which ends by setting either `item`
 * or `hasFailed`. The template follows these two: a spinner while neither is set, the question
 * once it is there, and a bare frame after a failure.
 */
import type { ReactNode } from 'react'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { ViewSlot } from '#ui-kit/legacy/core/ViewSlot.tsx'
import { StandardsPicker } from '#ui-kit/pickers/standards/StandardsPicker.tsx'
import type { Question } from '../../model/Question.ts'
import { ReadOnlyQuestionView } from '../../views/ReadOnlyQuestionView.tsx'
import { showFailure } from '../../views/showFailure.ts'
import { Facts } from '../detail/QuestionSummary.tsx'
import { BuilderPropertyPanel } from '../older/BuilderPropertyPanel.ts'
import { AssessmentPropertiesService } from '../services/AssessmentPropertiesService.ts'
import { sharedTexts, typeName } from '../texts.ts'

/** A question of another bank in full, with its answers. */
export class QuestionPreviewPanel extends BuilderPropertyPanel {
  /**
   * `declare` makes these types only. A real field could be reset to undefined once the base
   * constructor has run, which would wipe a value set there.
   */
  declare title: string
  declare id: string
  declare activityBankName?: string
  declare lastUpdatedOn?: number
  declare item?: Question
  declare hasFailed?: boolean

  override init(options: object): void {
    // The options are spread last, so a caller's own title replaces this one.
    super.init({ title: this.lang.bank.actions.preview, ...options })
  }

  override afterRender(): void {
    super.afterRender()
    // Nothing waits for the load; `fetchQuestion` catches its own errors.
    void this.fetchQuestion()
  }

  override _tplContent(): ReactNode {
    const { item, lang, lastUpdatedOn } = this
    const standards = item?.learningStandardItems ?? []
    // Labels the name in `activityBankName`: a question without an `activityBankId` is shown as
    // belonging to an assessment.
    const holder = item?.activityBankId ? lang.drive.list.activityBankLabel : lang.drive.list.assessmentLabel
    return (
      <PanelFrame
        title={this.title}
        submitText={lang.assessment.itemBank.itemBankDetail.okBtn}
        onSubmit={() => this.close()}
      >
        {!item && !this.hasFailed && <LoadingSpinner />}
        {item && (
          <>
            <Facts
              facts={[
                [holder, this.activityBankName],
                [
                  lang.resourceAttachment.resourceList.modified,
                  lastUpdatedOn && DateFormatter.format(lastUpdatedOn, 'SHORT_DATE'),
                ],
                [sharedTexts().questionTypeLbl, typeName(item.activityType?.id)],
                [sharedTexts().subjectLbl, builtInName(item.subject?.name)],
              ]}
            />
            {standards.length > 0 && (
              <StandardsPicker readOnly aria-label={sharedTexts().standardsLbl} value={standards} />
            )}
            <ViewSlot onMount={(container) => showQuestion(item, container)} />
          </>
        )}
      </PanelFrame>
    )
  }

  private async fetchQuestion(): Promise<void> {
    try {
      this.item = await AssessmentPropertiesService.getQuestionProperties({ id: this.id })
    } catch (error) {
      // Takes the spinner away, which would otherwise turn for ever, since `item` stays unset.
      this.hasFailed = true
      showFailure('QuestionPreviewPanel -> fetchQuestion', error, this.lang.bank.failures.open)
    }
  }
}

/**
 * Mounts the older view in an element that React owns. The question has to be set before `render`,
 * and the returned function destroys the view when the slot goes.
 */
function showQuestion(question: Question, container: HTMLElement): () => void {
  const view = new ReadOnlyQuestionView()
  view.activitySchema = question
  void view.render(container)
  return () => view.destroy()
}
