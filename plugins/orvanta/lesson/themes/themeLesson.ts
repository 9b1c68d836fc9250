import { isTeacherCard } from '../model/cardKinds.ts'
import type { Card, Lesson } from '../model/Lesson.ts'
import { getTemplateFromTheme, parseTheme, storedTemplates } from './parseTheme.ts'
import { type ParsedTheme, TEMPLATES } from './theme.ts'
import {
  applyTemplateToCard,
  changeCardIntoTemplate,
  getThemeTemplateFromCardWithDefault,
  transformCardWithTemplate,
} from './themeCard.ts'

/** The lesson in another theme. Without a former theme, only cards that have no background of their own change. */
export function themeLesson(lesson: Lesson, theme: ParsedTheme, former = readOwnTheme(lesson)): Lesson {
  if (lesson.theme?.id === theme.id) return lesson

  const restyle = (card: Card): Card => {
    const name = getThemeTemplateFromCardWithDefault(card)
    const template = getTemplateFromTheme(theme, name)
    return former
      ? transformCardWithTemplate(getTemplateFromTheme(former, name), template, card)
      : applyTemplateToCard(template, card)
  }
  const cards = lesson.cards.map((card, index) => {
    const isOpenTitle = index === 1 && isTeacherCard(card) && card.components.length === 0 && !card.layoutName
    const themed = isOpenTitle
      ? changeCardIntoTemplate(getTemplateFromTheme(theme, TEMPLATES.TITLE), card)
      : restyle(card)
    return card.tracks?.length ? { ...themed, tracks: card.tracks.map(restyle) } : themed
  })
  return { ...lesson, cards, theme: { id: theme.id, name: theme.name, content: storedTemplates(theme) } }
}

function readOwnTheme({ theme }: Lesson): ParsedTheme | undefined {
  try {
    return theme?.content ? parseTheme(theme) : undefined
  } catch {
    // A theme that can't be read tells nothing of what the teacher changed, so the lesson counts as having none.
    return undefined
  }
}
