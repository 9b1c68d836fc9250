import { isTeacherCard } from '../model/cardKinds.ts'
import type { Card, Lesson } from '../model/Lesson.ts'
import { getTemplateFromTheme, parseTheme, storedTemplates } from './parseTheme.ts'
import { type ParsedTheme, TEMPLATES } from './theme.ts'
import {
  applyTemplateToCard,
  changeCardIntoTemplate,
  freeLostText,
  getThemeTemplateFromCardWithDefault,
  transformCardWithTemplate,
} from './themeCard.ts'

/** The lesson in another theme. Without a former theme, only cards that have no background of their own change. */
export function themeLesson(lesson: Lesson, theme: ParsedTheme): Lesson {
  if (lesson.theme?.id === theme.id) return lesson
  const former = readOwnTheme(lesson)

  const restyle = (card: Card): Card => {
    const name = getThemeTemplateFromCardWithDefault(card)
    const template = getTemplateFromTheme(theme, name)
    const themed = former
      ? transformCardWithTemplate(getTemplateFromTheme(former, name), template, card)
      : applyTemplateToCard(template, card)
    // A background of the teacher's own stays, and needn't suit the theme's colours.
    return freeLostText(themed, theme)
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

export function readOwnTheme({ theme }: Lesson): ParsedTheme | undefined {
  try {
    return theme?.content ? parseTheme(theme) : undefined
  } catch {
    // A theme that can't be read tells nothing of what the teacher changed, so the lesson counts as having none.
    return undefined
  }
}
