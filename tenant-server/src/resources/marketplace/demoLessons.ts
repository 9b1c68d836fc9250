/*
 * Holds the words of the demo lessons and turns them into lesson cards. Each lesson is a plain
 * list of steps, and toCards makes one card of each, after a first card that shows only the
 * drawing. A lesson of four steps thus has five cards. The layout is the same for all lessons, so
 * a change in toCards shows in each of them.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { CARD_TYPE } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'

/** A card's heading, its text, and what its teacher notes. */
export type Step = readonly [heading: string, text: string, notes?: string]

export const FRACTIONS: readonly Step[] = [
  ['Cut a cake', 'Cut it into 4 equal slices and take 3. You hold 3/4 of it.', 'Fold paper circles along.'],
  ['Cut it again', 'Halve every slice. Now you hold 6 of 8 slices, and not a crumb more.'],
  ['Same amount, other name', 'Multiply top and bottom by the same number: 3/4 = 6/8 = 9/12.'],
  ['Your turn', 'Find three other names for 2/3.', 'For example 4/6, 6/9 and 8/12.'],
]

/**
 * The numbers are part of the headings, so a step put in between means renumbering those after it.
 */
export const WATER_CYCLE: readonly Step[] = [
  ['1. Evaporation', 'The sun warms seas and lakes. Water rises as vapor that nobody can see.'],
  [
    '2. Condensation',
    'High up the air is cold. The vapor turns into tiny drops: a cloud.',
    'Breathe on a cold window.',
  ],
  ['3. Precipitation', 'The drops join until they are heavy, and fall as rain or snow.'],
  ['4. Collection', 'Rivers carry the water back to the sea. Tell your partner the whole journey.'],
]

/**
 * With eleven steps the longest of the lessons; it becomes twelve cards.
 */
export const SLOPE: readonly Step[] = [
  ['Steep or flat?', 'Which is harder to climb: 3 m up in 10 m, or 4 m up in 20 m?', 'Let the class vote first.'],
  ['Rise over run', 'Go 1 step to the right. How far does the line go up? That is its slope.'],
  ['y = 2x', 'For each step to the right, this line rises by 2.'],
  ['y = x', 'One to the right, one up. The slope is 1.'],
  ['A gentle line', 'y = 0.5x needs two steps to the right to rise by one.'],
  ['Downhill', 'y = −2x falls by 2 with each step. Its slope is negative.'],
  ['Level ground', 'y = 3 never rises. What is its slope?', 'Zero.'],
  ['From two points', 'A line passes (1, 2) and (4, 8). Find its rise and its run.', 'Rise 6, run 3, slope 2.'],
  ['Moving the line', 'y = 2x + 3 is as steep as y = 2x. What has changed?'],
  ['Parallel lines', 'Write the equations of two lines that never meet.'],
  ['Before you go', 'Sketch y = 3x − 1 without a table of values.'],
]

/**
 * In the game of pairs each pronoun fits one form only: nous sommes, tu es, elles ont.
 */
export const FRENCH_VERBS: readonly Step[] = [
  ['avoir: to have', 'j’ai, tu as, elle a, nous avons, vous avez, ils ont', 'Chant it twice, then cover it.'],
  ['Who I am, what I have', 'Je suis à l’école. J’ai douze ans.', 'In French one has an age.'],
  ['Find the pairs', 'Match nous, tu and elles with es, ont and sommes.'],
  ['À toi !', 'Write four sentences about a friend: two with être, two with avoir.'],
]

/**
 * Has the proportions 4:3, the same as the cardAspectRatio that the demo lessons are stored with.
 */
const SIZE = { width: 800, height: 600 }

/** The drawing as the first card, and a card for each step. */
export function toCards(pictureId: string, steps: readonly Step[]): NewCard[] {
  const backgroundImage = `url(${downloadPath(pictureId)})`
  // The text is put into the markup as it is, so a step with a special character such as < must
  // bring it escaped. A left edge of 70 and a width of 660 leave 70 free on the right of a card
  // 800 wide.
  const text = (html: string, top: number, height: number, style: string) => ({
    type: 'text',
    styles: { left: 70, top, width: 660, height },
    blob: { content: `<p><span style="${style}">${html}</span></p>` },
  })
  // Later spreads win: the given styles replace the white background, and whatever is in more
  // replaces the defaults before it.
  const card = (styles: object, more: NewCard): NewCard => ({
    type: CARD_TYPE.TEACHER,
    visible: true,
    autoSend: true,
    styles: { ...SIZE, backgroundColor: '#ffffff', ...styles },
    ...more,
  })
  // The drawing is the background of a card without components and is stretched to fill it. On the
  // other cards the heading ends at 140 + 80 = 220 and the text begins at 240, so they don't
  // overlap. A step without notes leaves notes undefined.
  return [
    card({ backgroundImage, backgroundSize: '100% 100%' }, { components: [] }),
    ...steps.map(([heading, line, notes]) =>
      card(
        { backgroundColor: '#f4f8ff' },
        {
          notes: notes && `<p>${notes}</p>`,
          components: [
            text(`<strong>${heading}</strong>`, 140, 80, 'font-size: 48px; color: #2f5fc4;'),
            text(line, 240, 240, 'font-size: 36px; color: #1d2b4f;'),
          ],
        },
      ),
    ),
  ]
}
