/*
 * Runs the imports that are made while the modal is open and reports their total when it closes.
 * Each import first settles which section receives the questions, making one if the card has none,
 * and then either draws questions at random or clones the selected ones into it. The numbers
 * collect in a ref until the exit handler adds them up for the parent.
 */
import { useRef } from 'react'
import type { QuestionImportProps } from '#builder/page/guests.ts'
import { DEFAULT_ASSESSMENT_TYPE_ID } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { sum } from '#foundation/utils/numbers.ts'
import { ActivityController } from '../services/ActivityController.ts'
import { AssessmentController } from '../services/AssessmentController.ts'
import { showFailure } from '../views/showFailure.ts'
import ImportModal, { type ImportRequest } from './ImportModal.tsx'

/** Imports questions for a card of a lesson. The lesson gets its assessment, and the card its section, on the way. */
export default function LessonAssessmentImportModal(props: QuestionImportProps) {
  // One entry for each import that succeeded. It is a ref because a new count needs no render, and
  // the exit handler must read the latest list.
  const counts = useRef<number[]>([])
  const handleImport = async (request: ImportRequest) => {
    try {
      // The push waits for the import, so a failed one leaves no entry and the total counts stored
      // questions only.
      counts.current.push(await importForCard(props, request))
      return true
    } catch (error) {
      showFailure('LessonAssessmentImportModal', error, lang.assessmentImport.modal.failed)
      return false
    }
  }
  // The number of imports decides, not the number of questions: after imports of 3 and 5 the
  // parent gets 8, and after a single import that brought nothing it still gets `onImport`, with
  // 0.
  const handleExit = () =>
    counts.current.length > 0 ? props.onImport({ importCount: sum(counts.current) }) : props.onExit()
  return <ImportModal isActive={props.isActive} onImportClick={handleImport} onModalExit={handleExit} />
}

async function importForCard(card: QuestionImportProps, request: ImportRequest): Promise<number> {
  const assessmentSectionId = card.assessmentSectionId || (await makeSection(card))
  // The section's id comes after the spread, so it wins over one that the request might carry.
  const { data } = await (request.isRandom
    ? ActivityController.importRandomByCriteria({ ...request, assessmentSectionId })
    : ActivityController.cloneAndSave({
        activityIds: request.selectedActivities.map(({ id }) => id),
        assessmentSectionId,
      }))
  return data.activities?.length ?? 0
}

async function makeSection({ lesson, cardId, assessmentId }: QuestionImportProps): Promise<string> {
  const { id: lessonId, name } = lesson
  const fields = { lessonId, name, title: name, assessmentType: { id: DEFAULT_ASSESSMENT_TYPE_ID } }
  // The assessment has to come first, because the section is saved with its id.
  const id = assessmentId || (await AssessmentController.saveAssessmentProperties(fields)).data.id
  // This changes the caller's own lesson object, and does so before the section is saved: if that
  // save fails, the lesson already points to its assessment.
  lesson.assessment = { id }
  const title = lang.lesson.lbaImport.questionSet
  return (await AssessmentController.saveSectionProperties({ assessmentId: id, cardId, title })).data.id
}
