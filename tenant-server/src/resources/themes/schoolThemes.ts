/*
 * Seeds a school with its two system themes, each made from a palette. For each theme, the palette
 * colours two SVG backgrounds, a cover and a page, which are stored as public files; their
 * addresses then go into the templates, which are saved as JSON text in the theme row. The
 * pictures must be stored first, because the templates name them by address.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import {
  DEFAULT_THEME_ID,
  PLACEHOLDERS,
  THEME_INKS,
  type ThemeElement,
  type ThemeTemplate,
} from '#lesson/themes/theme.ts'
import type { School } from '../../seed/schoolBasics.ts'

export const DARK_THEME_ID = '3f6d1b0c52a94e7c9d18b7e4a60c2d55'

interface Palette {
  ground: string
  /** The shapes in the corners of a title card, and the rule at the foot of the others. */
  accents: [string, string, string]
  heading: string
  text: string
  /**
   * Colours the placeholders, whereas text colours what is typed.
   */
  hint: string
}

const THEMES: { id: string; name: string; palette: Palette }[] = [
  {
    id: DEFAULT_THEME_ID,
    name: 'Light',
    palette: {
      ground: '#fdfcfa',
      accents: ['#ebe4f6', '#f8e3b9', '#cfe9e5'],
      heading: THEME_INKS.lightHeading,
      text: THEME_INKS.lightText,
      hint: '#757185',
    },
  },
  {
    id: DARK_THEME_ID,
    name: 'Dark',
    palette: {
      ground: '#2a2140',
      accents: ['#3d2f5c', '#d99a2b', '#1d7d76'],
      heading: '#ffffff',
      text: THEME_INKS.darkText,
      hint: '#b3a9c9',
    },
  },
]

/** "Light" and "Dark". Their backgrounds are public files, so that they travel with a lesson like any picture. */
export function addSchoolThemes({ db, files, now }: School): void {
  for (const { id, name, palette } of THEMES) {
    // The index picks the last character of the file id, so the order of the two pictures matters:
    // the cover gets "a" and the page gets "b".
    const [cover, page] = [coverShapes(palette), pageShapes(palette)].map((shapes, index) => {
      const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1280 720" preserveAspectRatio="xMidYMax slice">${shapes}</svg>`
      // The id is the theme's own with its last character replaced: for Dark, an id ending in 2d55
      // gives files ending in 2d5a and 2d5b. Theme ids must therefore differ before their last
      // character, or their files would collide.
      const facts = {
        id: `${id.slice(0, -1)}${'ab'[index]}`,
        name: `${name}.svg`,
        type: 'image/svg+xml',
        isPublic: true,
      }
      // The style form url(...) is one that the check of sent themes accepts, so a theme copied
      // from this one can be saved.
      return `url(${downloadPath(files.add(Buffer.from(picture), facts).id)})`
    })
    const content = JSON.stringify(templatesOf(palette, cover!, page!))
    db.run(
      "INSERT INTO theme (id, name, type, content, created_at) VALUES (?, ?, 'SYSTEM', ?, ?)",
      id,
      name,
      content,
      now,
    )
  }
}

/**
 * Some circles are centred outside the 1280 by 720 canvas, so its edge cuts them. The one at
 * height 790 with radius 250 shows just its part from 540 down.
 */
function coverShapes({ accents: [large, warm, cool] }: Palette): string {
  return (
    `<circle cx="1130" cy="790" r="250" fill="${large}"/><circle cx="960" cy="668" r="38" fill="${warm}"/>` +
    `<path d="M90 720 230 590 370 720Z" fill="${cool}"/><circle cx="170" cy="-70" r="190" fill="${large}"/>`
  )
}

/**
 * Draws a bar 14 high, from 706 to the bottom edge at 720. The first accent spans the full width
 * and must come first, as the other two are painted over its right end, from 960 to 1030 and from
 * 1030 to 1280.
 */
function pageShapes({ accents: [large, warm, cool] }: Palette): string {
  return (
    `<path d="M0 706h1280v14H0z" fill="${large}"/><path d="M960 706h70v14h-70z" fill="${warm}"/>` +
    `<path d="M1030 706h250v14h-250z" fill="${cool}"/>`
  )
}

function templatesOf(palette: Palette, cover: string, page: string): Record<string, ThemeTemplate> {
  type Box = [left: number, top: number, width: number, height: number]
  // The spread of more comes last so that it can override the defaults, as heading does with the
  // font colour.
  const text = ([left, top, width, height]: Box, fontSize: number, more: ThemeElement): ThemeElement => ({
    ...{ left, top, width, height, fontSize },
    ...{ fontFamily: 'Open Sans', fontColor: palette.text, placeholderColor: palette.hint },
    ...more,
  })
  const heading = (box: Box, fontSize: number) =>
    text(box, fontSize, { bold: true, fontColor: palette.heading, placeholder: PLACEHOLDERS.TITLE })
  const list = (box: Box, placeholder: string) => text(box, 24, { bullet: true, placeholder })
  // Whatever the top, both columns end at 550: a top of 145 gives a height of 405, the same as the
  // bullet list. They run from 50 to 385 and from 415 to 750, which leaves a gap of 30.
  const columns = (top: number) => ({
    leftcolumn: list([50, top, 335, 550 - top], PLACEHOLDERS.CONTENT),
    rightcolumn: list([415, top, 335, 550 - top], PLACEHOLDERS.CONTENT),
  })
  const title = heading([50, 40, 700, 80], 36)

  // Maps a template's name to its background picture and its elements. The names must stay equal
  // to the values of TEMPLATES, which the theme tests compare.
  const layouts: Record<string, [string, Record<string, ThemeElement>]> = {
    segment: ['', {}],
    blank: [page, {}],
    title: [cover, { title: heading([60, 230, 680, 110], 48) }],
    subtitle: [
      cover,
      {
        title: heading([60, 180, 680, 110], 48),
        subtitle: text([60, 305, 680, 70], 28, { placeholder: PLACEHOLDERS.SUBTITLE }),
      },
    ],
    bullet: [page, { title, bullet: list([50, 145, 700, 405], PLACEHOLDERS.BULLET) }],
    column: [page, columns(50)],
    comparison: [page, { title, ...columns(145) }],
  }
  return Object.fromEntries(
    Object.entries(layouts).map(([name, [backgroundImage, elements]]) => {
      // A segment card has no picture, so it takes the first accent as its ground to stand out
      // from the others.
      const backgroundColor = name === 'segment' ? palette.accents[0] : palette.ground
      return [name, { name, backgroundColor, backgroundImage, elements }]
    }),
  )
}
