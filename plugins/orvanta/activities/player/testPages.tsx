/*
 * Gives two pages that hand literal data straight to ActivityPlayer, without loading an activity
 * by its id. ROWS is the one source of the words: SAMPLE takes from it the clues, the answers and
 * the position of each missing word, so that these agree when a row is changed.
 */
import { ACTIVITY_CONSTANTS } from '../ACTIVITY_CONSTANTS.ts'
import type { LearningActivityDocument } from '../document/LearningActivity.ts'
import { ActivityPlayer } from './ActivityPlayer.tsx'

const picture = (theme: string) => `${ACTIVITY_CONSTANTS.THEMES_LOCATION}/${theme}/background.svg`

/**
 * An answer must stand in its clue as a whole word between spaces, since its position is found by
 * splitting the clue. For 'Fish live in the sea' that is 4; with a full stop after 'sea' it would
 * be -1.
 */
const ROWS: [clue: string, answer: string, image?: string][] = [
  ['Fish live in the sea', 'sea', picture('BLUE')],
  ['Cows graze in the meadow', 'meadow', picture('GREEN')],
  ['A rocket flies into space', 'space'],
  ['Camels cross the desert', 'desert'],
  ['The clown works in a circus', 'circus'],
  ['Bees make honey', 'honey'],
]

/**
 * range(5, 5) gives 5 to 9, the ordinals of the second title. The points take range(0, 14) as two
 * columns of seven: index 7 starts the right one, at 0.7 from the left and 1/8 from the top.
 */
const range = (start: number, length: number) => Array.from({ length }, (_, index) => start + index)

/** With settings for several games at once, so that only the type has to be changed to try another. */
const SAMPLE: LearningActivityDocument = {
  type: 'MISSING_WORDS',
  theme: 'BLUE',
  blob: {
    instructions: 'Drag each word into its gap.',
    titles: ['Water', 'Land', 'Air'].map((title, index) => ({ title, ordinals: range(index * 5, 5) })),
    pelmanismMode: 'DIFFERENT',
    labeledImage: { image: picture('ORANGE') },
    labeledData: {
      labels: {},
      points: range(0, 14).map((index) => ({ left: index < 7 ? 0.3 : 0.7, top: ((index % 7) + 1) / 8 })),
    },
    extendedContent: [
      {
        ordinal: 0,
        items: ROWS.map(([clue, text]) => ({ selectedWords: [{ position: clue.split(' ').indexOf(text), text }] })),
      },
    ],
  },
  content: [
    { ordinal: 0, items: ROWS.map(([text, , image], ordinal) => ({ ordinal, text, image })) },
    { ordinal: 1, items: ROWS.map(([, text], ordinal) => ({ ordinal, text })) },
  ],
}

/** For developers: a fixed activity that needs no server. */
export function ActivityTestPlayerPage() {
  return <ActivityPlayer data={SAMPLE} width={800} height={600} />
}

/** For developers: the engine's test game. */
export function ActivityPlaygroundPage() {
  return <ActivityPlayer data={{ type: 'TEST_GAME' }} />
}
