import { dropOldWork } from '#foundation/utils/dropOldWork.ts'
import { LegacyStorageHelper as storage } from '#foundation/utils/StorageHelper.ts'
import type { Card, NewCard } from '#lesson/model/Lesson.ts'
import { diffCards } from '#lesson/model/messages/diffLessons.ts'
import type { LessonMessage } from '#lesson/model/messages/LessonMessage.ts'
import { openCard } from '#lesson/model/storedForm.ts'

const KEY = 'card-work/'

/**
 * What a learner has done on the cards that were sent to them. It stays on the device while the class runs, for when the
 * page is loaded again or the teacher sends the card once more: perhaps with something new on it, so only the changes are
 * kept.
 */
export class CardWork {
  private readonly key: string
  private readonly works: Record<string, LessonMessage[]>

  constructor(sessionToken = '', learner = '') {
    this.key = `${KEY}${sessionToken}/${learner}`
    dropOldWork(KEY)
    this.works = storage.getValue(this.key) ?? {}
  }

  find({ id }: NewCard): LessonMessage[] {
    return this.works[id ?? ''] ?? []
  }

  /** Without a card the learner has taken everything back. */
  keep(sent: NewCard, worked: Card | undefined): void {
    const { id } = sent
    if (!id) return
    this.works[id] = worked ? diffCards(openCard(sent), worked) : []
    storage.setValue(this.key, this.works)
  }
}
