import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { isTeacherCard } from '#lesson/model/cardKinds.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import type { Assessment } from '../../model/Assessment.ts'
import { isTempId, newTempId } from '../../model/tempIds.ts'

/**
 * The assessment with a section for each card that can have questions. Those that it lacked aren't stored yet, and keep the
 * ids that they have in the `shown` one.
 */
export function processLBA(lesson: Lesson, assessment: Assessment, shown?: Assessment): Assessment {
  const assessmentSections = lesson.cards.flatMap((card, index) => {
    const stored = assessment.assessmentSections.find(({ cardId }) => cardId === card.id)
    if (stored || !isTeacherCard(card)) return stored ?? []
    const title = stringFormat(lang.assessmentBuilder.sectionHeader.questionSet, index)
    const id = shown?.assessmentSections.find((one) => one.cardId === card.id && isTempId(one.id))?.id ?? newTempId()
    return { id, assessmentId: assessment.id, cardId: card.id, title, scored: true, activities: [] }
  })
  return { ...assessment, assessmentSections }
}
