import type { Question } from '../../model/Question.ts'

/** The question as it has been edited since it was sent, with the ids and the date that its save has given out. */
export function adoptIds(edited: Question, sent: Question | undefined, saved: Question | undefined): Question {
  if (!sent || !saved) return edited
  const indexIn = (list: { id: string }[] = [], id: string) => list.findIndex((one) => one.id === id)
  return {
    ...edited,
    id: saved.id,
    lastUpdatedOn: saved.lastUpdatedOn,
    activityOptions: edited.activityOptions?.map((option) => ({
      ...option,
      id: saved.activityOptions?.[indexIn(sent.activityOptions, option.id)]?.id ?? option.id,
      activityId: saved.id,
    })),
    activities: edited.activities?.map((part) => {
      const index = indexIn(sent.activities, part.id)
      return adoptIds(part, sent.activities?.[index], saved.activities?.[index])
    }),
  }
}
