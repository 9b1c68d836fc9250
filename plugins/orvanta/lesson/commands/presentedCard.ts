const keyOf = (lessonId: string, classId = '') => `presented-card.${lessonId}.${classId}`

/** The card with which this tab presents a lesson to a class: the last one there, or the one that was being edited. */
export const presentedCard = {
  find: (lessonId: string, classId?: string): string => sessionStorage.getItem(keyOf(lessonId, classId)) ?? '',
  keep: (lessonId: string, cardId = '', classId?: string): void =>
    sessionStorage.setItem(keyOf(lessonId, classId), cardId),
  forget: (lessonId: string, classId?: string): void => sessionStorage.removeItem(keyOf(lessonId, classId)),
}
