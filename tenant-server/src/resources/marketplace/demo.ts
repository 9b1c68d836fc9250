/*
 * Fills a demo school's marketplace with products that are made, described and published like real
 * ones. addDemoMarketplace walks through PRODUCTS in order: it stores the cover, lets the
 * product's make function build the entry, adds the listing details and publishes it, then adds a
 * review or a flag by a colleague. The entries made so far are handed on by name, so a later
 * product can be built from earlier ones. The order of the list therefore decides both the
 * publishing dates and what the learning pack contains.
 */
import { convertFromBuilder } from '#activities/document/builderForm.ts'
import { encodeToDB } from '#activities/document/records.ts'
import type { Question } from '#assessment/model/Question.ts'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import { readFields } from '../../http/readFields.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { choice, read } from '../assessments/demo.ts'
import { createAssessment } from '../assessments/saveAssessment.ts'
import { storeContent } from '../assessments/storeContent.ts'
import { plainPdf } from '../conversions/plainPdf.ts'
import { savePages } from '../conversions/records.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { addFileEntry } from '../drive/core/addFileEntry.ts'
import type { Actor, Entry } from '../drive/core/Entry.ts'
import { linkEntry } from '../drive/core/linkEntry.ts'
import type { Properties } from '../drive/core/properties.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import type { FileStore } from '../files/FileStore.ts'
import { createActivity } from '../learningActivities/saveActivity.ts'
import { ACTIVITY_FIELDS } from '../learningActivities/shapes.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import { COUNTRIES } from '../referenceData/countries.ts'
import { fixedId } from '../referenceData/fixedId.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { starterStandardId } from '../standards/addStarterStandards.ts'
import { FRACTIONS, FRENCH_VERBS, SLOPE, type Step, toCards, WATER_CYCLE } from './demoLessons.ts'
import fractions from './drawings/fractions.svg?raw'
import frenchVerbs from './drawings/french-verbs.svg?raw'
import slope from './drawings/slope.svg?raw'
import waterCycle from './drawings/water-cycle.svg?raw'
import { addFlag } from './flags.ts'
import { publishProduct, type Terms } from './publishProduct.ts'
import { saveReview } from './reviews.ts'
import { savePayoutAddress } from './vendors.ts'

/**
 * What each make function gets. The author carries the time of making, so whatever is built with
 * it is dated before the present.
 */
interface Making {
  author: Actor
  files: FileStore
  name: string
  /**
   * Absent for a product without a drawing.
   */
  coverId?: string
  /** The entries made so far, by name. */
  made: ReadonlyMap<string, Entry>
}

interface DemoProduct {
  name: string
  description: string
  /**
   * Names the field of DemoSchool that holds the author's id.
   */
  by: 'adminId' | 'publisherId'
  subject: { ID: string }
  /**
   * Names of education levels, matched exactly by listingOf. A name that isn't among them is left
   * out without an error.
   */
  grades: readonly string[]
  standard?: string
  /** The drawing on its cover. */
  cover?: string
  /**
   * Builds the entry in the author's drive. The description, the grades and the thumbnail are
   * added afterwards, so make needn't care about them.
   */
  make: (making: Making) => Entry
  terms?: Terms
  /** What the teacher's colleague has said of it. */
  review?: readonly [stars: number, text: string]
  /**
   * The reason with which the colleague flags the product. Such a product waits in the
   * administrator's list of pending flags.
   */
  flag?: string
}

const DAY = 24 * 60 * 60_000
const { MATHEMATICS, GEOGRAPHY, FRENCH } = SUBJECTS

/**
 * Takes the steps when the list is written and the rest when the product is made. The empty
 * default only stands in for a missing cover, and each lesson in PRODUCTS has one.
 */
const lesson =
  (steps: readonly Step[]) =>
  ({ author, name, coverId = '' }: Making) =>
    storeLesson(author, { name, styles: { cardAspectRatio: '4:3' }, cards: toCards(coverId, steps) })

/** Lists show the newest first, which is this order. */
const PRODUCTS: readonly DemoProduct[] = [
  {
    name: 'Fractions: same slice, other name',
    description: 'Why three quarters and six eighths are the same amount of cake. With a task for pairs at the end.',
    by: 'adminId',
    subject: MATHEMATICS,
    grades: ['4', '5'],
    standard: 'MATH.5.1',
    cover: fractions,
    make: lesson(FRACTIONS),
    review: [5, 'The cake made it click for the whole class.'],
  },
  {
    name: 'The water cycle, step by step',
    description: 'Sun, cloud, rain and river: students put the steps in order and explain them to each other.',
    by: 'adminId',
    subject: GEOGRAPHY,
    grades: ['5', '6'],
    cover: waterCycle,
    make: lesson(WATER_CYCLE),
    review: [4, 'Clear pictures. I added an experiment of my own.'],
  },
  {
    name: 'How steep is the line?',
    description: 'Students change the slope of a line and say what happens to its equation.',
    by: 'publisherId',
    subject: MATHEMATICS,
    grades: ['8', '9'],
    cover: slope,
    make: lesson(SLOPE),
    terms: { priceType: 'PAID', cents: 250 },
    review: [5, 'Worth it for the questions alone.'],
  },
  {
    name: 'French verbs: être and avoir',
    description: 'The two verbs that every sentence needs, with a game of pairs.',
    by: 'adminId',
    subject: FRENCH,
    grades: ['6', '7'],
    cover: frenchVerbs,
    make: lesson(FRENCH_VERBS),
    review: [4, 'A good start to the year.'],
  },
  {
    name: 'Fractions: a quick check',
    description: 'Four questions on equal fractions, for the last minutes of a lesson.',
    by: 'adminId',
    subject: MATHEMATICS,
    grades: ['5'],
    standard: 'MATH.5.1',
    cover: fractions,
    make: quickCheck,
  },
  {
    name: 'Counting to ten in French',
    description: 'Flash cards with the first ten numbers.',
    by: 'adminId',
    subject: FRENCH,
    grades: ['3', '4'],
    make: flashCards,
  },
  {
    name: 'Straight lines: practice sheets',
    description: 'Four pages to print, from reading a slope to writing an equation.',
    by: 'publisherId',
    subject: MATHEMATICS,
    grades: ['8'],
    make: practiceSheets,
    flag: 'The sheets come without solutions, and the description does not say so.',
  },
  {
    name: 'A week on straight lines',
    description: 'The lesson on slope together with its practice sheets.',
    by: 'publisherId',
    subject: MATHEMATICS,
    grades: ['8', '9'],
    cover: slope,
    // The pack holds what its author has made before it in this list: the lesson on slope and the
    // practice sheets. Entries of the administrator are passed over, and the weather lab comes too
    // late to be included. Moving the pack up in PRODUCTS would leave it with fewer members.
    make: ({ author, name, made }) => {
      const pack = addEntry(author, { objectType: 'LEARNINGPACK', name })
      for (const member of made.values()) if (member.authorId === author.user.id) linkEntry(author, member, pack.id)
      return pack
    },
    terms: { priceType: 'PAID', cents: 400 },
  },
  {
    name: 'Weather lab online',
    description: 'A year of experiments on clouds, wind and rain, with a new one each week.',
    by: 'publisherId',
    subject: GEOGRAPHY,
    grades: ['5', '6', '7'],
    cover: waterCycle,
    make: ({ author, name }) => {
      // describePublishing reads hasAuthenticatedContent from the properties of an entry.
      const properties = { url: 'https://example.org/weather-lab', hasAuthenticatedContent: true }
      return addEntry(author, { objectType: 'URL', name, properties })
    },
    terms: { priceType: 'SUBSCRIPTION', cents: 0 },
  },
]

/** What the administrator and a publisher offer from their drives, and what a teacher thinks of it. */
export function addDemoMarketplace(school: DemoSchool): void {
  // The ids of the school must belong to existing accounts, since the result of findUser is used
  // without a check.
  const { db, files, now } = school
  const as = (id: string, time: number): Actor => ({ db, now: time, user: findUser(db, id)!, newId: generateHouseId })
  // The colleague acts one day ago. The newest product is two days old, so each review and flag is
  // later than the publishing of its product.
  const reader = as(school.teacher2Id, now - DAY)
  const made = new Map<string, Entry>()
  savePayoutAddress(db, school.publisherId, 'payouts@albright-learning.example')
  for (const [index, demo] of PRODUCTS.entries()) {
    // A product without terms is free. That holds for six of the nine.
    const { name, cover, review, flag, terms = { priceType: 'FREE', cents: 0 } } = demo
    // Each product is one day older than the one before it: index 0 gives two days ago, and index
    // 8, the last, gives ten.
    const author = as(school[demo.by], now - (index + 2) * DAY)
    // Stays undefined without a drawing, and then the listing has no thumbnail either. The file
    // belongs to the author of the product.
    const coverId =
      cover && files.add(cover, { type: 'image/svg+xml', name: `${name}.svg`, ownerId: author.user.id }).id
    const properties = { ...listingOf(demo), thumbnailResource: coverId }
    // The listing details have to be on the entry before publishProduct gets it. The updated entry
    // is also the one that later products find in made.
    const entry = updateEntry(author, demo.make({ author, files, name, coverId, made }), { properties })
    made.set(name, entry)
    const product = publishProduct(author, entry, terms)
    // The time is that of the colleague, one day ago, and not the time at which the product was
    // made.
    const said = review && { rating: review[0], review: review[1], now: reader.now }
    if (said) saveReview(db, { ...said, productId: product.id, accountId: reader.user.id })
    // addFlag is called directly, so the checks of the flag route don't run here.
    if (flag) addFlag(reader, product, flag)
  }
}

/**
 * Turns the readable names of a demo product into the ids that a listing stores. For example,
 * grades 4 and 5 become the ids of the two education levels with these names. Without a standard
 * the list of standards is empty, not absent.
 */
function listingOf({ description, subject, grades, standard }: DemoProduct): Properties {
  return {
    description,
    subject: subject.ID,
    language: fixedId('language', 'en'),
    gradeLevels: EDUCATION_LEVELS.filter(({ name }) => grades.includes(name)).map(({ id }) => id),
    learningStandardItems: standard ? [starterStandardId(standard)] : [],
    regions: COUNTRIES.filter(({ name }) => name === 'United States').map(({ id }) => id),
  }
}

function quickCheck({ author, name }: Making): Entry {
  // The star marks the right choice, as in *4/8 for 1/2. In the last question it marks the one
  // fraction that differs from 2/3.
  const questions: Question[] = [
    choice('Which is another name for 1/2?', ['2/3', '*4/8', '3/5']),
    choice('3/4 is the same as how many twelfths?', ['6', '8', '*9']),
    choice('What is 6/10 in its simplest form?', ['*3/5', '2/3', '1/4']),
    choice('Which of these is not equal to 2/3?', ['4/6', '*5/8', '8/12']),
  ]
  // The assessment is created empty, and its questions are stored in a second step through the
  // same open object.
  const open = createAssessment(author, { title: name })
  storeContent(author, open, { sections: [{ settings: { title: 'Equal fractions' }, questions: read(questions) }] })
  return open.entry
}

function flashCards({ author, name }: Making): Entry {
  const words = 'un deux trois quatre cinq six sept huit neuf dix'.split(' ')
  // Each card is a pair of number and word: index 0 gives 1 and un, index 9 gives 10 and dix.
  const content = words.map((text, index) => [{ text: String(index + 1) }, { text }])
  // The cards are written in the builder's form, converted to a record, and read through
  // ACTIVITY_FIELDS before createActivity stores them.
  const record = encodeToDB(convertFromBuilder({ type: 'FLASH_CARD', name, blob: { theme: 'BLUE', content } }))
  return createActivity(author, readFields(ACTIVITY_FIELDS, record))
}

function practiceSheets({ author, files, name }: Making): Entry {
  // The same size goes into the drawing of the pages and into the records about them, so the two
  // agree.
  const size = { width: 595, height: 842 }
  const pages = [
    ['Read the slope', '1. y = 3x', '2. y = -x + 4', '3. y = 0.25x - 1', '4. y = 7'],
    ['Rise over run', '1. (0, 0) and (2, 6)', '2. (1, 5) and (4, 2)', '3. (-2, 1) and (2, 3)'],
    ['Sketch the line', '1. y = 2x + 1', '2. y = -3x', '3. y = 0.5x - 2'],
    ['Write the equation', '1. Slope 4, through (0, 1)', '2. Slope -1, through (2, 2)'],
  ]
  const file = files.add(plainPdf(pages, size), { type: 'application/pdf', name: 'Straight lines.pdf' })
  // The number of pages is known here, so it is stored at once. publishJob would count the pages
  // before it publishes, but the demo calls publishProduct directly.
  savePages(author.db, file, 'pdf', { count: pages.length, ...size })
  return addFileEntry(author, file, { name })
}
