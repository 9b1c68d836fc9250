/*
 * Plain data for the standards that a new school starts with, in four subsets, each tied to one
 * subject. addStarterStandards walks the list in order, writes a subset row and then a row for
 * each of its items, and derives the ids from the text found here. searchStandards and
 * describeStandardItem later read those rows and not this list, so an edit here reaches a school
 * only when the rows are written.
 */
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'

/**
 * One subset becomes one row in standard_subset, and its items point to that row. The subject is
 * given once for the whole subset, so a standard of another subject needs a subset of its own.
 * Item codes must differ across all subsets, not just within one, because starterStandardId builds
 * an id from the code without the subset.
 */
interface Subset {
  /**
   * Goes into the subset's id together with the name of the set, so two subsets with the same
   * title would get the same id. Items don't depend on it for their own ids, but their rows refer
   * to the subset by the id made from it.
   */
  title: string
  /**
   * Shown with the subset when a standard is described in full. It takes no part in ids, so it can
   * be reworded freely, and the search doesn't read it: 'essays' stands in the description of the
   * first subset but in none of its items, so searching for that word finds none of them.
   */
  description: string
  /**
   * Copied into the row of each item and not into that of the subset. The search compares it with
   * the subject asked for, and describeStandardItem looks it up in SUBJECT_LIST, where an id
   * without a match leaves the subject undefined.
   */
  subjectId: string
  /**
   * All four parts are strings, so the compiler won't notice two that are swapped. The grades are
   * names of education levels with one space between them: 'K 1' means two levels and '9 10 11 12'
   * four. They are compared as whole names, so '10' doesn't also count as '1', and a name that
   * matches no level is dropped without an error. The number in a code sets no level: SCI.6.1 is
   * for '5 6'. The section is stored for display, while code and wording are what the search
   * reads.
   */
  items: [code: string, grades: string, section: string, wording: string][]
}

/** What every school can tag with. Ids follow from titles and codes, so neither may change. */
export const STARTER_STANDARDS: Subset[] = [
  {
    title: 'Language and literacy',
    description: 'Reading, writing, speaking and listening, from first letters to argued essays.',
    subjectId: SUBJECTS.ENGLISH.ID,
    items: [
      ['LANG.1.1', 'K 1', 'Reading', 'Sound out short words and hear which of them rhyme.'],
      ['LANG.1.2', '1 2', 'Writing', 'Write a whole sentence that somebody else can read.'],
      ['LANG.2.1', '2', 'Speaking', 'Tell a story again with its events in the right order.'],
      ['LANG.3.1', '3', 'Reading', 'Work out a new word from the sentences around it.'],
      ['LANG.3.2', '3 4', 'Writing', 'Build a paragraph around one thought.'],
      ['LANG.4.1', '4', 'Reading', 'Say what a character wants, and point to the lines that show it.'],
      ['LANG.5.1', '5', 'Reading', 'Sum up a factual text in three sentences.'],
      ['LANG.5.2', '5 6', 'Writing', 'Improve a draft with the help of a reader’s remarks.'],
      ['LANG.6.1', '6', 'Speaking', 'Give a short talk from key words, and answer questions about it.'],
      ['LANG.7.1', '7 8', 'Reading', 'Tell what an article reports from what its author thinks.'],
      ['LANG.8.1', '8', 'Writing', 'Argue for a view, and answer the strongest objection to it.'],
      ['LANG.10.1', '9 10 11 12', 'Reading', 'Show how images and rhythm make the mood of a poem.'],
    ],
  },
  {
    title: 'Mathematics',
    description: 'Numbers, shapes, data and algebra, from counting to functions.',
    subjectId: SUBJECTS.MATHEMATICS.ID,
    items: [
      ['MATH.1.1', 'K 1', 'Numbers', 'Count up to twenty things, and say which of two heaps has more.'],
      ['MATH.1.2', '1', 'Shapes', 'Find circles, triangles and rectangles in the classroom.'],
      ['MATH.2.1', '2', 'Numbers', 'Add and take away up to one hundred by thinking in tens and ones.'],
      ['MATH.2.2', '2 3', 'Measures', 'Read a clock, and tell how long it is until the next full hour.'],
      ['MATH.3.1', '3', 'Numbers', 'Use the times tables to share things out fairly.'],
      ['MATH.3.2', '3 4', 'Fractions', 'Fold, cut and colour a whole to show simple fractions.'],
      ['MATH.4.1', '4', 'Numbers', 'Guess a result by rounding before working it out.'],
      ['MATH.4.2', '4', 'Measures', 'Work out the area of a floor and the length of its edge.'],
      ['MATH.5.1', '5', 'Fractions', 'Show that two fractions can name the same amount.'],
      ['MATH.5.2', '5', 'Fractions', 'Put fractions in order of size on a number line.'],
      ['MATH.5.3', '5', 'Fractions', 'Join and take apart fractions whose pieces differ in size.'],
      ['MATH.5.4', '5 6', 'Fractions', 'Find a fraction of an amount of money, time or length.'],
      ['MATH.5.5', '5', 'Numbers', 'Write tenths and hundredths as decimals, and back again.'],
      ['MATH.5.6', '5', 'Numbers', 'Multiply and divide large numbers on paper, and check the result.'],
      ['MATH.5.7', '5', 'Measures', 'Choose a fitting unit, and change between larger and smaller ones.'],
      ['MATH.5.8', '5', 'Measures', 'Find the volume of a box by filling it with cubes.'],
      ['MATH.5.9', '5', 'Shapes', 'Draw and measure angles with a protractor.'],
      ['MATH.5.10', '5', 'Data', 'Ask the class a question, and show the answers in a chart.'],
      ['MATH.6.1', '6', 'Numbers', 'Scale a recipe or a map up and down with ratios.'],
      ['MATH.6.2', '6 7', 'Numbers', 'Describe temperatures and debts with numbers below zero.'],
      ['MATH.7.1', '7', 'Algebra', 'Turn a puzzle in words into an equation, and solve it.'],
      ['MATH.7.2', '7', 'Data', 'Predict a game of chance, then play it and compare.'],
      ['MATH.8.1', '8', 'Algebra', 'Read the slope of a straight line as how fast something changes.'],
      ['MATH.8.2', '8 9', 'Shapes', 'Find the missing side of a triangle with a right angle.'],
      ['MATH.10.1', '9 10 11 12', 'Algebra', 'Choose a function that fits measured values, and say where it fails.'],
    ],
  },
  {
    title: 'Science',
    description: 'Living things, matter, forces and the Earth, learned by asking and trying.',
    subjectId: SUBJECTS.SCIENCE.ID,
    items: [
      ['SCI.1.1', 'K 1', 'Life', 'Name what a plant or a pet needs to stay alive.'],
      ['SCI.2.1', '2', 'Matter', 'Sort materials by how they feel, bend and float.'],
      ['SCI.3.1', '3', 'Forces', 'Find out what a magnet pulls, and through what.'],
      ['SCI.3.2', '3 4', 'Life', 'Follow an animal from its birth to young of its own.'],
      ['SCI.4.1', '4', 'Forces', 'Light a lamp with a circuit, and find why another stays dark.'],
      ['SCI.5.1', '4 5', 'Earth', 'Follow a drop of water from the sea to the clouds and back.'],
      ['SCI.5.2', '5', 'Earth', 'Act out why we have day, night and seasons.'],
      ['SCI.6.1', '5 6', 'Inquiry', 'Plan a fair test in which only one thing changes.'],
      ['SCI.6.2', '6', 'Life', 'Predict what happens in a food web when one kind disappears.'],
      ['SCI.7.1', '7', 'Life', 'Draw cells seen through a microscope, and say what their parts do.'],
      ['SCI.8.1', '7 8', 'Matter', 'Explain melting and boiling by how particles move.'],
      ['SCI.10.1', '9 10 11 12', 'Forces', 'Trace the energy through a machine, and reckon how much is lost as heat.'],
    ],
  },
  {
    title: 'Social studies',
    description: 'Places, the past, money and living together.',
    subjectId: SUBJECTS.SOCIAL_SCIENCE.ID,
    items: [
      ['SOC.1.1', 'K 1', 'Community', 'Help to agree on rules for the class, and say why they are fair.'],
      ['SOC.2.1', '2', 'Places', 'Draw the way to school as a map with a key.'],
      ['SOC.3.1', '3', 'The past', 'Ask an older person about childhood, and compare it with today.'],
      ['SOC.3.2', '3 4', 'Money', 'Plan how to spend and save a small sum.'],
      ['SOC.4.1', '4', 'Places', 'Find continents, oceans and one’s own country on a globe.'],
      ['SOC.5.1', '5', 'The past', 'Set events on a timeline, and tell which led to which.'],
      ['SOC.5.2', '5 6', 'Places', 'Give reasons why towns grew where they stand.'],
      ['SOC.6.1', '6', 'The past', 'Describe a day in an ancient city from what was dug up there.'],
      ['SOC.7.1', '7', 'Money', 'Follow an everyday product from its raw materials to the shop.'],
      ['SOC.8.1', '7 8', 'Community', 'Explain how a law is made, and how people can change it.'],
      ['SOC.8.2', '8', 'The past', 'Weigh two sources that tell one event differently.'],
      ['SOC.10.1', '9 10 11 12', 'Community', 'Check a claim in the news, and say who gains from it.'],
    ],
  },
]
