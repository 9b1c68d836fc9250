/*
 * Chooses the card that a creative answer starts from, in a fixed order: the question's own card,
 * then one that depends on the JSON stored in its first option, then a newly built white one.
 */
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'
import type { LessonProps } from '../../registry/parts.ts'
import { readCardJson } from '../../rules/kinds/written.ts'
import { optionsOf } from '../../rules/options.ts'
import type { StudentQuestion } from '../../rules/StudentQuestion.ts'

/** The card that a student begins with: a poll's, the lesson's, or a white one with the question's picture. */
export function baseCard({ questionData, isLBA, cardData }: LessonProps & { questionData: StudentQuestion }): NewCard {
  if (questionData.card) return questionData.card
  const stored = readCardJson(optionsOf(questionData)[0]?.cardJson)
  // With isLBA set and a cardData that has an id, the stored JSON only tells that a card was
  // chosen, and cardData itself is used. In other cases the stored copy is the card.
  if (stored) return isLBA && cardData?.id ? cardData : (stored as NewCard)
  const picture = questionData.metadata?.resourceUrl
  return {
    id: 'creativeCard',
    ordinal: 1,
    styles: {
      backgroundColor: '#fff',
      backgroundImage: picture ? `url(${FetchClient.reconstitueUrl(picture)})` : '',
      backgroundSize: 'contain',
    },
    components: [],
    visible: true,
    isTeacherCard: true,
    type: 'TEACHER',
  }
}
