/*
 * Holds the content of the demo games as builder forms, keyed by the game type that the seeding
 * code passes on as `type`. The small helpers build the rows of cells, and what a cell means
 * depends on its place in the row: 'Flight' puts the item first and its date fourth, 'Animal
 * groups' puts the group first and the animal third, with empty cells to keep the places.
 * `satisfies` checks each form without widening the keys.
 */
import { LIBRARY_SCENES, type SceneName } from '#activities/assets/ACTIVITY_LIBRARY.ts'
import type { BuilderBlob, DatasetCell } from '#activities/document/LearningActivity.ts'
import { toStoredDate } from '#activities/document/storedDates.ts'
import { gapsAt, wordsOf } from '#activities/games/missing-words/gaps.ts'
import { writeSections } from '#activities/games/venn/vennSections.ts'

/**
 * Makes one row: `cells('4', '10')` gives two cells side by side.
 */
const cells = (...texts: string[]): DatasetCell[] => texts.map((text) => ({ text }))
/**
 * Makes a row of one cell for each text, in the order given. 'Planets' depends on that order, as
 * it is the solution.
 */
const column = (...texts: string[]) => texts.map((text) => cells(text))
/**
 * Each entry becomes a row of two cells, so `France: 'Paris'` gives 'France' and then 'Paris'.
 * Rows keep the order in which the keys are written, except for keys that are whole numbers, which
 * JavaScript puts first and in ascending order.
 */
const pairs = (table: Record<string, string>) => Object.entries(table).map((pair) => cells(...pair))
/**
 * The picture goes by the text unless it is named separately: `pictured('horse')` shows 'horse',
 * while 'Powered flight' needs 'small-airplane'. The name must match an SVG file exactly, and the
 * type check doesn't notice if it doesn't.
 */
const pictured = (text: string, image = text) => ({ text, image })
/**
 * Meant to be spread into a blob. It sets other fields than `theme`, so both can stand in the same
 * form.
 */
const before = (scene: SceneName): BuilderBlob => ({ themeMode: 'LIBRARY', libraryBackground: LIBRARY_SCENES[scene] })

/** A word with a star in front is a gap. */
function withGaps(marked: string): DatasetCell[] {
  const text = marked.replaceAll('*', '')
  // Positions are taken from the marked text but used on the plain one, so a star must not change
  // how the words are counted. It has to touch its word, too. With words split at spaces, 'A plant
  // takes up *water through its *roots.' gives 4 and 7, counted from zero. Words without a star
  // yield an empty array, which `flatMap` drops.
  const positions = wordsOf(marked).flatMap((word, position) => (word.startsWith('*') ? position : []))
  return [{ text, selectedWords: gapsAt(text, positions) }]
}

/**
 * Places are fractions of the width and height, from the top left corner. The diagram takes its
 * texts from the keys and its points from the values, so both keep the same order: 'flower' is the
 * first text and 0.5 by 0.165 the first point. A part added here appears in both, but the
 * description that speaks of six has to be changed by hand.
 */
const PLANT_PARTS = {
  flower: { left: 0.5, top: 0.165 },
  bud: { left: 0.72, top: 0.21 },
  fruit: { left: 0.29, top: 0.415 },
  leaf: { left: 0.65, top: 0.51 },
  stem: { left: 0.5, top: 0.66 },
  roots: { left: 0.5, top: 0.86 },
}

/** One activity of each game that keeps a score. A picture is named by its file in `pictures/`. */
export const DEMO_GAMES = {
  MATCHING: {
    name: 'Capitals',
    description: 'Twelve countries and their capital cities.',
    blob: {
      theme: 'BLUE',
      ...before('city'),
      content: pairs({
        France: 'Paris',
        Japan: 'Tokyo',
        Kenya: 'Nairobi',
        Canada: 'Ottawa',
        Egypt: 'Cairo',
        Peru: 'Lima',
        Australia: 'Canberra',
        Norway: 'Oslo',
        India: 'New Delhi',
        Brazil: 'Brasília',
        Thailand: 'Bangkok',
        Italy: 'Rome',
      }),
    },
  },
  SEQUENCING: {
    name: 'Planets',
    description: 'The eight planets, from the Sun outwards.',
    blob: {
      theme: 'PURPLE',
      randomizeItems: false,
      content: column('Mercury', 'Venus', 'Earth', 'Mars', 'Jupiter', 'Saturn', 'Uranus', 'Neptune'),
    },
  },
  CATEGORIZE: {
    name: 'Animal groups',
    description: 'Mammal, bird or reptile? Not all that flies is a bird.',
    blob: {
      theme: 'ORANGE',
      ...before('savanna'),
      randomizeItems: false,
      content: Object.entries({
        Mammals: ['horse', 'dolphin', 'bat'],
        Birds: ['owl', 'penguin'],
        Reptiles: ['turtle', 'snake', 'crocodile'],
      }).flatMap(([text, animals]) => animals.map((animal): DatasetCell[] => [{ text }, {}, pictured(animal)])),
    },
  },
  VENN_DIAGRAM: {
    name: 'Multiples of 2 and 3',
    description: 'Which numbers are in both times tables?',
    blob: {
      theme: 'RED',
      randomizeItems: false,
      ...writeSections([
        { title: 'Multiples of 2', cells: cells('4', '10', '14') },
        { title: 'Multiples of 3', cells: cells('9', '15', '21') },
        { title: 'Both', cells: cells('6', '18') },
      ]),
    },
  },
  PELMANISM: {
    name: 'Fruit',
    description: 'Find the eight pairs of fruit.',
    blob: {
      theme: 'RED',
      ...before('orchard'),
      pelmanismMode: 'CLONE',
      content: ['apple', 'banana', 'grapes', 'strawberry', 'pineapple', 'cherries', 'lemon', 'watermelon'].map(
        (fruit) => [pictured(fruit, fruit === 'apple' ? 'red-apple' : fruit)],
      ),
    },
  },
  TIMELINE: {
    name: 'Flight',
    description: 'From the first balloon to the Moon.',
    blob: {
      theme: 'BLUE',
      ...before('airport'),
      timelineMode: 'YEAR',
      content: Object.entries({
        1783: pictured('Hot-air balloon', 'balloon'),
        1903: pictured('Powered flight', 'small-airplane'),
        1957: pictured('First satellite', 'satellite'),
        1961: pictured('First person in space', 'astronaut'),
        1969: pictured('Moon landing', 'full-moon'),
      }).map(([year, item]): DatasetCell[] => [item, {}, {}, { text: toStoredDate(Number(year)) }]),
    },
  },
  LABELLED_DIAGRAM: {
    name: 'Parts of a plant',
    description: 'Name the six parts of a flowering plant.',
    blob: {
      theme: 'GREEN',
      ...before('garden'),
      randomizeItems: false,
      labeledImage: { image: 'plant' },
      labeledData: { labels: {}, points: Object.values(PLANT_PARTS) },
      content: column(...Object.keys(PLANT_PARTS)),
    },
  },
  CROSSWORD: {
    name: 'Water cycle',
    description: 'Eight words on the way of water.',
    blob: {
      theme: 'BLUE',
      content: pairs({
        'Drops that fall from the sky': 'rain',
        'It floats in the sky and is made of tiny drops': 'cloud',
        'Water as a gas': 'vapor',
        'It flows from the hills to the sea': 'river',
        'It holds most of the water on Earth': 'ocean',
        'Its warmth drives the whole cycle': 'sun',
        'White flakes in winter': 'snow',
        'Frozen water': 'ice',
      }),
    },
  },
  WORD_SEARCH: {
    name: 'Hidden shapes',
    description: 'Find the names of seven shapes.',
    blob: { theme: 'ORANGE', content: column('circle', 'square', 'triangle', 'oval', 'hexagon', 'cube', 'cone') },
  },
  MISSING_WORDS: {
    name: 'How plants live',
    description: 'Three sentences on what plants need and make.',
    blob: {
      theme: 'GREEN',
      content: [
        'A plant takes up *water through its *roots.',
        'Its *leaves use *sunlight to make *sugar.',
        'Bees carry *pollen from one *flower to the next.',
      ].map(withGaps),
    },
  },
  WORD_JUMBLE: {
    name: 'Animal spelling',
    description: 'Put the letters in order.',
    blob: {
      theme: 'PURPLE',
      ...before('night'),
      content: Object.entries({
        owl: 'It hunts at night and can turn its head right round',
        rabbit: 'It has long ears and lives in a burrow',
        turtle: 'It carries its house on its back',
      }).map(([word, clue]): DatasetCell[] => [pictured(clue, word), { text: word }]),
    },
  },
} satisfies Record<string, { name: string; description: string; blob: BuilderBlob }>
