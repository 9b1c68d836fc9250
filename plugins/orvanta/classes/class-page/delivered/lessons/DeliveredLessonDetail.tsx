/*
 * Shows a lesson that was presented to a class, with actions to present it again, to remove it
 * from what the class was given and to list its dates. The panel draws an error block for a
 * deleted lesson, and otherwise LessonFacts, which loads the lesson by its id and shows its cards
 * and facts. Dates and removal go through ClassService with the ids of class and lesson, so they
 * do not wait for the lesson to load.
 */
import type { ReactNode } from 'react'
import { mayPresent } from '#drive/builderRoutes.ts'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { LessonCards } from '#drive/previews/LessonCardPlayer.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { explain, showRefusal } from '#foundation/notices/showRefusal.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { LessonPersistence } from '#lesson/model/LessonPersistence.ts'
import type { DeliveredLesson, DeliveryDate } from '#tenant-server/contract/classes.ts'
import type { ActionSet } from '#ui-kit/legacy/layouts/FormActionMenu.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { ClassService } from '../../services/ClassService.ts'
import { Awaited, ErrorBlock, Facts } from '../../shell/blocks.tsx'
import { mayManageClasses } from '../../shell/classRules.ts'
import { DetailPanel } from '../../shell/DetailPanel.ts'
import { deleteAfterQuestion } from '../../shell/deleteAfterQuestion.ts'
import { presentToClass } from '../presentToClass.ts'

/** A delivered lesson. Its history can be read and removed also when the lesson itself is gone. */
export class DeliveredLessonDetail extends DetailPanel<DeliveredLesson> {
  override _panelContent(): ReactNode {
    const { row } = this
    // Tested before LessonFacts is drawn, so that a lesson known to be deleted is not asked for.
    if (row?.isDeleted) return <ErrorBlock>{this.lang.class.deliveredLesson.inAccessibleLessonError}</ErrorBlock>
    return row && <LessonFacts id={row.id} />
  }

  protected override titleOf({ name }: DeliveredLesson): string {
    return name
  }

  protected override actionsFor(lesson: DeliveredLesson): ActionSet {
    const texts = this.lang.class.deliveredLesson
    return {
      PLAY_LESSON: {
        actionText: texts.playLabel,
        actionIcon: 'button-primary play',
        // Needs both a lesson that still exists and the right to present lessons. The dates have
        // no such condition, and removal asks only for the right to manage classes.
        capable: () => !lesson.isDeleted && mayPresent('LESSON'),
        handler: () => presentToClass({ objectType: 'LESSON', objectId: lesson.id }, this.classInfo.classId),
      },
      REMOVE: {
        actionTooltip: texts.delete,
        actionIcon: 'trash-o',
        capable: mayManageClasses,
        handler: () => this.remove(lesson),
      },
      DATES_PLAYED: {
        actionText: texts.datesPlayedLabel,
        actionIcon: 'clock-o',
        handler: () => this.showDates(lesson),
      },
    }
  }

  private async showDates({ id }: DeliveredLesson): Promise<void> {
    try {
      const deliveryDates = await ClassService.getDeliveredDatesForLesson(this.classInfo.classId, id)
      // Another row may have been chosen while the dates were loading. The reply is then dropped,
      // so that the dates of one lesson do not open over another.
      if (this.row?.id === id) this.prompt(new DeliveryDatesPanel({ deliveryDates }))
    } catch (failure) {
      showRefusal(failure, this.lang.class.list.loadError)
    }
  }

  /**
   * Question, notice and announcement run in this order. If deleteAfterQuestion resolves to a
   * falsy value the method ends early, and neither the notice nor the announcement follows.
   */
  private async remove(lesson: DeliveredLesson): Promise<void> {
    const {
      deleteSessionConfirmationTitle: title,
      deleteSessionConfirmationMsg: msg,
      ...texts
    } = this.lang.class.deliveredLesson
    // Title and message were renamed while destructuring to fit the question's keys; the other
    // texts are picked from the rest.
    const question = { title, msg, yesText: texts.yesText, noText: texts.noText, errorText: texts.deleteFailureMsg }
    if (
      !(await deleteAfterQuestion(question, () =>
        ClassService.deleteDeliveredLesson(this.classInfo.classId, lesson.id),
      ))
    )
      return
    showNotice({ text: texts.successfulDeleteMsg })
    this.announceDeletion(lesson)
  }
}

function LessonFacts({ id }: { id: string }) {
  const answer = useLoaded(id, () => LessonPersistence.getLessonById(id))
  const { lessonGetFailMsg, inAccessibleLessonError, ...texts } = lang.class.deliveredLesson
  // Failures are handled here, ahead of Awaited, to give them their own wording. An invalid lesson
  // id is mapped to the message that a deleted row shows, and lessonGetFailMsg is passed as the
  // general one.
  if (answer.hasFailed) {
    return (
      <ErrorBlock>
        {explain(answer.failure, lessonGetFailMsg, { 'error.lesson.invalidLessonId': inAccessibleLessonError })}
      </ErrorBlock>
    )
  }
  // Runs with the loaded lesson, once Awaited has it. Subject, grades, language and standards may
  // each be missing, hence the optional chaining. A subject is named by its title, or by its name
  // if it has no title.
  const renderLesson = (lesson: Lesson) => (
    <div className="ov-stack">
      <LessonCards itemData={lesson} />
      <Facts
        facts={[
          [
            lang.class.teacher.createEditClass.form.subjectLabel,
            builtInName(lesson.subject?.title ?? lesson.subject?.name),
          ],
          [
            lang.class.teacher.dashboard.classSummary.gradeLevelLabel,
            joinInOrder(lesson.gradeLevels?.map(({ name }) => builtInName(name))),
          ],
          [texts.language, builtInName(lesson.language?.name)],
          [texts.standards, joinInOrder(lesson.learningStandardItems?.map(({ code }) => code))],
        ]}
      />
    </div>
  )
  return <Awaited answer={answer}>{renderLesson}</Awaited>
}

/** Numbers in their order; what is no number keeps its place. */
function joinInOrder(values: (string | undefined)[] = []): string {
  // "10" and "9" compare as 1 and come out as "9, 10", where a plain text sort would put "10"
  // first. Number("K") is NaN, and NaN || 0 makes the pair count as equal. A missing list becomes
  // an empty string.
  return values.toSorted((a, b) => Number(a) - Number(b) || 0).join(', ')
}

/** When, and by whom, a lesson was presented to the class. */
class DeliveryDatesPanel extends PromptablePanel {
  /**
   * Handed in through the constructor by showDates. With declare no field is set up here, so a
   * value assigned by the base constructor is not overwritten with undefined.
   */
  declare deliveryDates: DeliveryDate[]

  /**
   * The panel has nothing to edit, so closing it can lose no input.
   */
  override isDirty(): boolean {
    return false
  }

  /**
   * The entries keep the order in which the service returned them. Day and hour are two formats of
   * the same delivery date.
   */
  override _tplContent(): ReactNode {
    const { datesTitle, close } = this.lang.class.deliveredLesson
    return (
      <PanelFrame title={datesTitle} cancelText={close} onCancel={this.proxy(this.close)}>
        {this.deliveryDates.map(({ id, deliveredDate, teacherDisplayName }) => (
          <p key={id} className="ov-class-row">
            <span>
              {DateFormatter.format(deliveredDate, 'MONTH_DATE_YEAR')}, {DateFormatter.format(deliveredDate, 'HOUR')}
            </span>
            <small>{teacherDisplayName}</small>
          </p>
        ))}
      </PanelFrame>
    )
  }
}
