/*
 * Puts theme templates onto cards: fills new ones, moves existing ones between themes and drops
 * theme text colours that can't be read. Template boxes become text components that keep their
 * `elementType`, by which a later change of theme finds the matching element in the former and the
 * next template. Values that still equal the former theme's are replaced, others stay. Changes go
 * into new objects, so the card passed in is left as it was.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Component } from '../model/Component.ts'
import { isSegmentCard } from '../model/cardKinds.ts'
import { getCardSize, STANDARD_CARD_SIZE } from '../model/cardSizes.ts'
import type { Card } from '../model/Lesson.ts'
import { groundOf } from '../stage/views/groundOf.ts'
import { isLostOn } from '../stage/views/inkOn.ts'
import { getElementFromTemplate, getTemplateFromTheme, parseTheme } from './parseTheme.ts'
import { prepareElement } from './prepareElement.ts'
import { restyleText } from './restyleText.ts'
import { type ParsedTheme, type PreparedElement, TEMPLATES, type ThemeRecord, type ThemeTemplate } from './theme.ts'

type Template = ThemeTemplate<PreparedElement>

const STRETCHED = '100% 100%'
const DEFAULT_IMAGE = 'url(images/defaultbg.jpg)'

/** A new card, sized already, with the background and the text boxes of its layout in the lesson's theme. */
export function themeNewCard(card: Card, theme?: ThemeRecord | null): Card {
  if (!theme?.content) return card
  const template = getTemplateFromTheme(parseTheme(theme), getThemeTemplateFromCardWithDefault(card))
  // Only a card with a layout and no components yet receives text boxes; any other gets at most a
  // background.
  const isEmptyLayout = card.layoutName && card.components.length === 0
  return isEmptyLayout ? changeCardIntoTemplate(template, card) : applyTemplateToCard(template, card)
}

export function getThemeTemplateFromCardWithDefault(card: Card): string {
  return card.layoutName || (isSegmentCard(card) ? TEMPLATES.SEGMENT : TEMPLATES.BLANK)
}

/** A card of the base size. */
export function createCardFromTemplate(template: Template): Card {
  return changeCardIntoTemplate(template, { id: generateHouseId(), styles: {}, components: [] })
}

/** The card with the template's background, and with its text boxes scaled to the card. */
export function changeCardIntoTemplate(template: Template, card: Card): Card {
  const [across, down] = factorsOf(card)
  const present = card.components
  // New boxes go in front of what is there, in steps of 10: with a highest ordinal of 20 they get
  // 30, 40 and so on. The 0 covers a card without components, where `Math.max` would give
  // -Infinity.
  const front = Math.max(0, ...present.map(({ ordinal = 0 }) => ordinal))
  const boxes = Object.entries(template.elements ?? {}).map(([elementType, element], index): Component => {
    const { left = 0, top = 0, width = 0, height = 0, transform } = element
    // The stored element is prepared afresh, as its font size must follow the card's width. Places
    // and sizes are scaled by each axis on its own.
    const { content, placeholder } = prepareElement(element, across)
    return {
      id: generateHouseId(),
      type: COMPONENT_TYPE.TEXT,
      elementType,
      ordinal: front + (index + 1) * 10,
      styles: defined({
        left: left * across,
        top: top * down,
        width: width * across,
        height: height * down,
        transform,
        template: { content, placeholder },
      }),
      blob: { content: placeholder },
    }
  })
  // Both keys are passed, so the card's own background is replaced, and removed where the template
  // has none.
  return {
    ...withBackground(card, template, ['backgroundColor', 'backgroundImage']),
    layoutName: template.name ?? card.layoutName,
    components: [...present, ...boxes],
  }
}

/** Gives the template's background to a card that has none of its own. */
export function applyTemplateToCard(template: Template, card: Card): Card {
  // Both parts must be free: a card with its own colour but the default image is left alone, so
  // that a theme's image can't cover that colour.
  const free = freeBackground(card, {})
  return free.length === 2 ? withBackground(card, template, free) : card
}

/** Moves a card from one theme to another. What the teacher has changed stays. */
export function transformCardWithTemplate(from: Template, to: Template, card: Card): Card {
  // Here each part counts by itself: an own colour stays while the former theme's image is
  // exchanged.
  const painted = withBackground(card, to, freeBackground(card, from))
  if (!card.components.some(({ elementType }) => elementType)) return painted
  const [across] = factorsOf(card)
  const components = card.components.map((component) => {
    const { elementType } = component
    if (!elementType) return component
    const [former, next] = [getElementFromTemplate(from, elementType), getElementFromTemplate(to, elementType)]
    return retext(reposition(component, former, next), former, next, across)
  })
  return { ...painted, components }
}

/** The card without the theme's own text colours where its background has made them unreadable. */
export function freeLostText(card: Card, theme: ParsedTheme | undefined): Card {
  if (!theme) return card
  const template = getTemplateFromTheme(theme, getThemeTemplateFromCardWithDefault(card))
  // Measured against the card's present background, so the new background must already be on the
  // card.
  const isLost = ({ elementType = '' }: Component) =>
    isLostOn(groundOf(card), getElementFromTemplate(template, elementType).fontColor)
  if (!card.components.some(isLost)) return card
  const components = card.components.map((component) => {
    if (!isLost(component)) return component
    const { fontColor } = getElementFromTemplate(template, component.elementType!)
    // Only the colour is named, and the target has none, so `restyleText` removes matching colour
    // declarations and leaves size and family.
    const free = (html = '') => restyleText(html, { fontColor }, {})
    const { template: hint, ...styles } = component.styles
    return {
      ...component,
      styles: hint
        ? { ...styles, template: { content: free(hint.content), placeholder: free(hint.placeholder) } }
        : styles,
      blob: { ...component.blob, content: free(component.blob.content) },
    }
  })
  return { ...card, components }
}

type Element = Partial<PreparedElement>
type BackgroundKey = 'backgroundColor' | 'backgroundImage'

/**
 * A box moves only while its place, width and transform equal the former element's. Height isn't
 * compared, so a box that differs in height alone still moves and takes the new height.
 */
function reposition(component: Component, from: Element, to: Element): Component {
  const { styles } = component
  const isUnmoved = (['top', 'left', 'width', 'transform'] as const).every((key) => styles[key] === from[key])
  // Prepared elements have `content`, so its absence means that the next template lacks this
  // element; the box then stays where it is.
  if (!isUnmoved || !to.content) return component
  const { top, left, width, height, transform } = to
  return { ...component, styles: defined({ ...styles, top, left, width, height, transform }) }
}

/**
 * A box with `styles.template` still shows its hint, so its content is replaced whole. The mark
 * must be gone once text is typed, or that text would be overwritten; without it, only matching
 * fonts change.
 */
function retext(component: Component, from: Element, to: Element, factor: number): Component {
  const { styles, blob } = component
  if (!styles.template) return { ...component, blob: { ...blob, content: restyleText(blob.content ?? '', from, to) } }
  const { content = '', placeholder = '' } = to.content ? prepareElement(to, factor) : {}
  return {
    ...component,
    styles: { ...styles, template: { content, placeholder } },
    blob: { ...blob, content: placeholder },
  }
}

/** The parts of the background that the teacher hasn't chosen. */
function freeBackground({ styles }: Card, former: Template): BackgroundKey[] {
  const defaults = { backgroundColor: 'transparent', backgroundImage: DEFAULT_IMAGE }
  return (['backgroundColor', 'backgroundImage'] as const).filter((key) => {
    const value = styles[key]
    return !value || value === defaults[key] || value === former[key]
  })
}

/**
 * A key that the template lacks comes in as undefined, overrides the card's value and is then
 * dropped by `defined`, so the old background doesn't linger.
 */
function withBackground(card: Card, template: Template, keys: BackgroundKey[]): Card {
  if (keys.length === 0) return card
  const background = Object.fromEntries(keys.map((key) => [key, template[key]]))
  return { ...card, styles: defined({ ...card.styles, backgroundSize: STRETCHED, ...background }) }
}

function factorsOf(card: Card): [number, number] {
  const { width, height } = getCardSize(card)
  return [width / STANDARD_CARD_SIZE.width, height / STANDARD_CARD_SIZE.height]
}

/**
 * Drops only undefined: 0 and empty strings stay, so a box at `left: 0` keeps its place. Nested
 * objects aren't searched.
 */
function defined<Fields extends object>(fields: Fields): Fields {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields
}
