/*
 * Checks theming from the text of one element up to whole lessons and the list of themes. The two
 * small themes differ in colours, font size and the title's top, so a result shows which of them
 * it came from. To test a change of theme, a lesson is first put in light, then edited as a
 * teacher would, then put in dark: what still equals light should follow, and what differs should
 * stay.
 */
import { describe, expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import type { Card, Lesson } from '../model/Lesson.ts'
import { summarizeThemes } from './LessonThemeService.ts'
import { parseTheme } from './parseTheme.ts'
import { prepareElement } from './prepareElement.ts'
import { restyleText } from './restyleText.ts'
import type { ThemeElement } from './theme.ts'
import { themeNewCard } from './themeCard.ts'
import { themeLesson } from './themeLesson.ts'

// Fills the shared texts before the tests run, since one of them looks for a placeholder by its
// words.
Object.assign(lang, root)

/**
 * Goes through JSON and parseTheme, as a lesson's stored theme does. The given title is spread
 * last, so dark's top of 100 replaces the default 40.
 */
function themeOf(id: string, color: string, title: ThemeElement) {
  const background = { backgroundColor: color, backgroundImage: `url(/${id}.svg)` }
  const elements = { title: { left: 50, top: 40, width: 700, height: 80, placeholder: 'titleTpl', ...title } }
  const content = { blank: { name: 'blank', ...background }, title: { name: 'title', ...background, elements } }
  return parseTheme({ id, name: id, content: JSON.stringify({ content }) })
}

const light = themeOf('light', '#ffffff', { fontColor: '#111111', fontSize: 40 })
const dark = themeOf('dark', '#222222', { fontColor: '#eeeeee', fontSize: 30, top: 100 })
const card = (id: string, more: Partial<Card> = {}): Card => ({
  id,
  type: 'TEACHER',
  styles: {},
  components: [],
  ...more,
})
/**
 * The segment takes index 0, so the first card given lands on index 1, the one place where
 * themeLesson turns an empty card into a title.
 */
const lessonOf = (...cards: Card[]): Lesson => ({ id: 'l', cards: [card('s', { type: 'SEGMENT' }), ...cards] })

describe('the texts of an element', () => {
  test('are centred, bold and styled, with the values escaped', () => {
    // At a ratio of 1.6 a font size of 40 becomes 64px. The quotes and brackets in the font's name
    // must not end the attribute or open a tag.
    expect(prepareElement({ fontSize: 40, fontFamily: '"A"><b>', bold: true }, 1.6).content).toBe(
      '<p style="text-align: center;"><strong><span style="font-size: 64px;font-family: &#34;A&#34;&#62;&#60;b&#62;;">&nbsp;</span></strong></p>',
    )
  })

  test.each([
    [{ padding: 20 }, 2],
    [{ padding: 20, bullet: true }, 0],
  ])('have spacer lines unless they are a list: %o', (element, spacers) => {
    const { placeholder } = prepareElement({ ...element, placeholder: 'titleTpl' })
    // Splitting at n spacers gives n + 1 pieces.
    expect(placeholder.split('font-size: 20px')).toHaveLength(spacers + 1)
    expect(placeholder).toContain('Click to add a title')
  })
})

// A value is compared by meaning, not spelling: rgb(17, 17, 17) is #111111, the former colour, so
// it follows. 64px is not the former 40, so it stays.
test.each([
  ['follows however it is spelled', 'color: rgb(17, 17, 17); font-size: 40px', 'color:#eeeeee;font-size:30px'],
  ["keeps the teacher's own", 'color: #ff0000; font-size: 64px', 'color:#ff0000;font-size:64px'],
  ['drops what the new theme lacks', 'font-family: &quot;Open Sans&quot;; top: 0', 'top:0'],
  ['leaves a quoted name whole', 'font-family: &quot;A; B&quot;', 'font-family:&#34;A; B&#34;'],
])('typed text %s', (_, before, after) => {
  const from = { fontColor: '#111111', fontSize: 40, fontFamily: 'Open Sans' }
  expect(restyleText(`<span style="${before}">style="x"</span>`, from, { fontColor: '#eeeeee', fontSize: 30 })).toBe(
    `<span style="${after}">style="x"</span>`,
  )
})

test('a first theme makes the empty first card a title and paints only cards without a background', () => {
  const own = card('c', { styles: { backgroundColor: '#ff0000' } })
  const lesson = lessonOf(card('a'), card('b', { tracks: [card('b1')] }), own)
  // A copy from before the call, to show that themeLesson leaves its input unchanged.
  const before = structuredClone(lesson)
  const [, title, plain, kept] = themeLesson(lesson, light).cards

  expect(title).toMatchObject({ layoutName: 'title', components: [{ elementType: 'title', styles: { top: 40 } }] })
  expect([plain, ...plain!.tracks!].map((one) => one!.styles.backgroundImage)).toEqual(Array(2).fill('url(/light.svg)'))
  expect(kept).toBe(own)
  expect(lesson).toEqual(before)
})

test('another theme leaves what the teacher has changed', () => {
  const themed = themeLesson(lessonOf(card('a'), card('b')), light)
  const [, title, blank] = themed.cards as [Card, Card, Card]
  const box = title.components[0]!
  // One unit off the theme's left of 50 makes this copy the teacher's own: it keeps top 40, while
  // the untouched box moves to 100.
  title.components.push({ ...box, id: 'moved', styles: { ...box.styles, left: 51 } })
  blank.styles.backgroundImage = 'url(/mine.png)'
  const [, nextTitle, nextBlank] = themeLesson(themed, dark).cards

  expect(nextTitle!.components.map(({ styles }) => styles.top)).toEqual([100, 40])
  expect(nextTitle!.components[0]!.blob.content).toContain('#eeeeee')
  expect(nextBlank!.styles).toMatchObject({ backgroundImage: 'url(/mine.png)', backgroundColor: '#222222' })
  expect(themeLesson(themed, light)).toBe(themed)
})

test("a title on the teacher's own background takes no colour of the theme that is lost there", () => {
  const themed = themeLesson(lessonOf(card('a')), light)
  Object.assign(themed.cards[1]!.styles, { backgroundImage: 'url(/mine.png)', backgroundColor: 'white' })
  const [title] = themeLesson(themed, dark).cards[1]!.components
  expect(title!.styles.template!.content).toContain('font-size:30px')
  expect(JSON.stringify(title)).not.toContain('#eeeeee')
})

test("a new card gets its layout at the lesson's ratio", () => {
  const { theme } = themeLesson(lessonOf(), light)
  const wide = themeNewCard(card('n', { layoutName: 'title', styles: { width: 1280, height: 720 } }), theme)
  // Across, 1280 is 1.6 times 800, so left 50 becomes 80; down, 720 is 1.2 times 600, so top 40
  // becomes 48. The font size follows the width: 40 becomes 64.
  expect(wide.components).toMatchObject([{ styles: { left: 80, top: 48, width: 1120, height: 96 } }])
  expect(wide.components[0]!.styles.template?.content).toContain('font-size: 64px')
})

test('"Light" and "Dark" lead the list, which leaves out what is broken', () => {
  const records = ['Beach', 'DARK', 'light'].map((name) => ({ name, content: '{}' }))
  const names = summarizeThemes([...records, { name: 'broken', content: '{' }]).map(({ name }) => name)
  expect(names).toEqual(['light', 'DARK', 'Beach'])
})
