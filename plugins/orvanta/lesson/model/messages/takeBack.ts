import { CARD_RATIO } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { changeStanding, joinWords } from '#foundation/richText/joinText.ts'
import { applyChanges } from '../applyChanges.ts'
import type { Component } from '../Component.ts'
import { diffProperties } from '../diffProperties.ts'
import { findCardById, findComponentById } from '../findCardById.ts'
import type { Card, Lesson } from '../Lesson.ts'
import { inserted, withField } from '../operations/changeCard.ts'
import { applyLessonMessage, CARD_STRUCTURE } from './applyLessonMessage.ts'
import { diffLessons, propertiesOf } from './diffLessons.ts'
import type { LessonMessage } from './LessonMessage.ts'
import { isLessonProperty } from './lessonProperties.ts'

/** A lesson before an edit and after it. */
export interface LessonChange {
  before: Lesson
  after: Lesson
}

interface TakenBack {
  messages: LessonMessage[]
  /** Something stays as it is, because somebody else has changed it since. */
  isPartial: boolean
}

/**
 * The messages that take an edit back in the lesson as it is now. `isOthers` tells by its id whether somebody else has
 * changed a card or a component since: what they have changed stays, and so do their words in a text that both wrote.
 */
export function takeBack(present: Lesson, change: LessonChange, isOthers: (id: string) => boolean): TakenBack {
  if (ratioOf(change.before) !== ratioOf(change.after) && ratioOf(present) === ratioOf(change.after))
    return takeBackRatio(present, change.before, isOthers)
  const { before, after } = atPresentRatio(present, change)
  let isPartial = before.styles === after.styles && change.before.styles !== change.after.styles

  /** The record as it was, but for what isn't as the edit has left it. */
  function merge<Fields extends object>(id: string, was: Fields, became: Fields, is: Fields | undefined): Fields {
    if (was === became || !is || !isOthers(id)) return was
    const kept = diffProperties(became, was).flatMap(({ property, value, old }) => {
      const now = readProperty(is, property)
      if (isSame(now, old) || isSame(now, value)) return []
      const areTexts = typeof old === 'string' && typeof value === 'string' && typeof now === 'string'
      const joined = areTexts
        ? joinWords({ loaded: old, sent: value, stored: now }, (clash) => changeStanding(clash) ?? clash.stored)
        : undefined
      isPartial ||= joined === undefined || joined === now
      return [{ property, value: joined === now ? old : (joined ?? old) }]
    })
    return applyChanges(was, kept)
  }

  /** With what the edit has added and somebody else has worked on. What it has only moved goes back with their work. */
  function withOthers<Item extends Card | Component>(were: Item[], became: Item[] = [], are: Item[] = []): Item[] {
    return became.reduce((list, item, index) => {
      if (findCardById(before, item.id) || findComponentById(before, item.id)) return list
      // A card may lie below another one by now, or no longer.
      const is = are.find(({ id }) => id === item.id) ?? findCardById(present, item.id)
      if (!is) return list
      const tracks = findCardById(present, is.id)?.tracks ?? []
      if (![is, ...tracks].some(({ id }) => isOthers(id))) return list
      isPartial = true
      return inserted(list, index, item)
    }, were)
  }

  function mergeCard(card: Card): Card {
    const [became, is] = [findCardById(after, card.id), findCardById(present, card.id)]
    if (!became || !is || card === became) return card
    const structure = Object.entries(card).filter(([field]) => CARD_STRUCTURE.has(field))
    const components = card.components.map((component) => {
      const [twin, now] = [findComponentById(after, component.id), findComponentById(present, component.id)]
      if (!twin || twin === component) return component
      const styles = merge(component.id, component.styles, twin.styles, now?.styles)
      return withField(
        withField(component, 'styles', styles),
        'blob',
        merge(component.id, component.blob, twin.blob, now?.blob),
      )
    })
    return {
      ...(Object.fromEntries(structure) as unknown as Card),
      ...merge(card.id, propertiesOf(card), propertiesOf(became), propertiesOf(is)),
      styles: merge(card.id, card.styles, became.styles, is.styles),
      components: withOthers(components, became.components, is.components),
      ...(card.tracks && { tracks: withOthers(card.tracks.map(mergeCard), became.tracks, is.tracks) }),
    }
  }

  const merged = {
    ...before,
    ...merge(present.id, lessonPropertiesOf(before), lessonPropertiesOf(after), lessonPropertiesOf(present)),
    cards: withOthers(before.cards.map(mergeCard), after.cards, present.cards),
  }
  for (const field of ['theme', 'coverCard'] as const) {
    if (before[field]?.id === after[field]?.id || present[field]?.id === after[field]?.id) continue
    isPartial = true
    Object.assign(merged, { [field]: after[field] })
  }
  return { messages: diffLessons(after, merged), isPartial }
}

function lessonPropertiesOf(lesson: Lesson): Partial<Lesson> {
  return Object.fromEntries(Object.entries(lesson).filter(([field]) => isLessonProperty(field)))
}

/** How a card is scaled depends on all that is on it now, so what the step had scaled is put back by itself. */
function takeBackRatio(present: Lesson, before: Lesson, isOthers: (id: string) => boolean): TakenBack {
  const data = { styles: { cardAspectRatio: ratioOf(before) } }
  const message: LessonMessage = { type: 'lessonAspectRatioUpdate', data }
  const resized = applyLessonMessage(present, message)
  const restore = (card: Card): Card => {
    const { width, height } = (findCardById(before, card.id) ?? card).styles
    return {
      ...card,
      styles: { ...card.styles, width, height },
      components: card.components.map((one) => (!isOthers(one.id) && findComponentById(before, one.id)) || one),
      ...(card.tracks && { tracks: card.tracks.map(restore) }),
    }
  }
  const restored = { ...resized, cards: resized.cards.map(restore) }
  return { messages: [message, ...diffLessons(resized, restored)], isPartial: false }
}

const ratioOf = ({ styles }: Lesson): string => styles?.cardAspectRatio ?? CARD_RATIO.STANDARD

/** Somebody else may have given the cards another size since, and with it a new place to all that is on them. */
function atPresentRatio({ styles }: Lesson, { before, after }: LessonChange): LessonChange {
  const cardAspectRatio = styles?.cardAspectRatio
  if (!cardAspectRatio || cardAspectRatio === after.styles?.cardAspectRatio) return { before, after }
  const resize = (lesson: Lesson) => ({
    ...applyLessonMessage(lesson, { type: 'lessonAspectRatioUpdate', data: { styles: { cardAspectRatio } } }),
    styles,
  })
  return { before: resize(before), after: resize(after) }
}

function readProperty(record: object, property: string): unknown {
  return property.split('.').reduce<unknown>((level, key) => Object(level)[key], record)
}

function isSame(one: unknown, other: unknown): boolean {
  return one === other || JSON.stringify(one) === JSON.stringify(other)
}
