const keyOf = (lessonId: string) => `presented-card.${lessonId}`

/** The card with which this tab presents a lesson: the last one before a reload, or the one that was being edited. */
export const presentedCard = {
  find: (lessonId: string): string => sessionStorage.getItem(keyOf(lessonId)) ?? '',
  keep: (lessonId: string, cardId = ''): void => sessionStorage.setItem(keyOf(lessonId), cardId),
  forget: (lessonId: string): void => sessionStorage.removeItem(keyOf(lessonId)),
}
