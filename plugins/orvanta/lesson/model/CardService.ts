import { post } from '#foundation/rest/post.ts'
import type { Component, NewComponent } from './Component.ts'
import { decodeCard, decodeComponentType } from './decodeCard.ts'
import type { Card, NewCard } from './Lesson.ts'

/** Single cards of stored lessons. */
export const CardService = {
  async getCardById(id: string): Promise<Card> {
    return decodeCard(await post<NewCard>('/card/findById', { id }))
  },

  async findCardComponent(id: string): Promise<Component> {
    return decodeComponentType(await post<NewComponent>('/card/findCardComponent', { id }))
  },

  /** Resolves with the copy, which is the other lesson's last card. */
  async copyToLesson(cardId: string, lessonId: string, copyAssessment = false): Promise<Card> {
    return decodeCard(await post<NewCard>('/card/copyToLesson', { cardId, lessonId, copyAssessment }))
  },
}
