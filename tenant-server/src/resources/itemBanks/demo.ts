/*
 * Fills the demo school with two banks of questions, each filed under a day in the past. Question
 * texts come from small builders at the bottom of the file; `read` combines them with shared
 * properties such as tags, subject and grade, and `addBank` saves a bank before copying its
 * questions into it. The users must exist beforehand, and so must the shared "Grade 5" folder if
 * the second bank is to lie in it. Tests count on the names, the number of questions and the range
 * of types found here.
 */
import type { Passage, Question } from '#assessment/model/Question.ts'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { withBlankInputs } from '#question-types/rules/blankInputs.ts'
import { changeOption, markOnly } from '#question-types/rules/options.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { copyQuestions } from '../assessments/copyQuestions.ts'
import { asked, choice, read } from '../assessments/demo.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'
import { starterStandardId } from '../standards/addStarterStandards.ts'
import { findStandardItems } from '../standards/findStandardItems.ts'
import { saveBank } from './saveBank.ts'

const DAY = 24 * 60 * 60_000

/**
 * The three questions of `aboutBees` are given this same object. The copy test finds three
 * questions under the one passage of a copied bank, so the text isn't stored once per question.
 */
const BEES: Passage = {
  id: '',
  title: 'A day in the hive',
  passageText:
    '<p>A hive has one queen and thousands of workers. The workers fly from flower to flower and collect nectar, which they turn into honey.</p>' +
    '<p>A bee that has found many flowers dances for the others. Her dance tells them which way to fly, and how far.</p>',
}

/** The teacher's bank with every type of question, and a small one of her colleague's in the folder that they share. */
export function addDemoBanks({ db, now, teacherId, teacher2Id }: DemoSchool): void {
  // Builds the actor in whose name a bank is saved, with the clock set back. With `days` at 8,
  // `now` lies 8 × 86,400,000 ms earlier, for the bank and its questions alike. The user must
  // already be in the database, since the result of `findUser` is taken for granted.
  const daysAgo = (days: number, userId: string): Actor => ({
    db,
    now: now - days * DAY,
    user: findUser(db, userId)!,
    newId: generateHouseId,
  })
  // A list, as questions and banks hold their grade levels; it is empty if no level has the name
  // "5".
  const gradeLevels = EDUCATION_LEVELS.filter(({ name }) => name === '5')
  // The properties that a group of questions has in common. Without a `standard` the lookup gets
  // an empty list of ids. `tags` is one string parted by commas, which the search splits again.
  const filed = (subjectId: string, tags: string, standard?: string): Partial<Question> => ({
    tags,
    gradeLevels,
    subject: { id: subjectId, name: SUBJECT_LIST.find(({ id }) => id === subjectId)?.title },
    learningStandardItems: findStandardItems(db, standard ? [starterStandardId(standard)] : []),
  })
  const [maths, science] = [SUBJECTS.MATHEMATICS.ID, SUBJECTS.SCIENCE.ID]
  // `SAMPLES.choice` is left out here because `choice` is already the imported builder; the next
  // line takes it by its full name.
  const { several, number, math, scale, short, trueFalse, sort, essay, creative, wordSeed, matrix, match } = SAMPLES
  const aboutNature = [SAMPLES.choice, trueFalse, sort, essay, creative, wordSeed, matrix, match, ...aboutLandscapes()]

  const own = { name: 'Grade 5 questions', description: 'Fractions, numbers and nature, for quizzes and warm-ups.' }
  // The groups add up to 3 + 2 + 11 + 3 + 9 + 7 + 5 = 40 questions, a number that the tests
  // expect. They also expect each question type to occur in this bank, so a sample can't be
  // dropped without replacement.
  addBank(daysAgo(8, teacherId), { ...own, gradeLevels }, [
    ...read(aboutRhymes(), { tags: 'reading' }),
    ...read([scale, short], { tags: 'warm-up' }),
    ...read(aboutNature, filed(science, 'nature')),
    ...read(aboutBees(), { ...filed(science, 'nature,reading'), passage: BEES }),
    ...read([several, number, math, ...aboutNumbers()], filed(maths, 'number')),
    ...read(aboutEqualFractions(), filed(maths, 'fractions', 'MATH.5.1')),
    ...read(aboutOrderedFractions(), filed(maths, 'fractions,warm-up', 'MATH.5.2')),
  ])

  // If the folder isn't found, `folder?.id` is undefined and the bank is saved without a parent
  // folder being named.
  const [folder] = selectEntries(db, "entry.place = 'shared_category' AND entry.name = 'Grade 5'")
  const shared = { name: 'Shapes and angles', gradeLevels, parentCategoryObjectId: folder?.id }
  addBank(daysAgo(7, teacher2Id), shared, read(aboutShapes(), filed(maths, 'geometry')))
}

/**
 * The bank comes first because its questions need the `objectId` that `saveBank` gives it.
 */
function addBank(actor: Actor, bank: Parameters<typeof saveBank>[1], questions: Question[]): void {
  const entry = saveBank(actor, bank)
  copyQuestions(actor, questions, { entry, activityBankId: entry.objectId })
}

/**
 * Option 0 of the sample stands for "true" and option 1 for "false", so `markOnly` gets the index
 * of the right one.
 */
const claim = (text: string, isTrue: boolean) => markOnly(asked(SAMPLES.trueFalse, text), isTrue ? 0 : 1)
/**
 * The result becomes the text of the first option: 0.75 is stored as "0.75".
 */
const sum = (text: string, result: number) => changeOption(asked(SAMPLES.number, text), 0, { optionText: `${result}` })

/**
 * These groups are functions, so their questions are built when `addDemoBanks` runs, after the
 * constants of the module have been set.
 */
const aboutRhymes = () => [
  asked(withBlankInputs(SAMPLES.typedBlanks), 'Write the rhyme from memory.'),
  asked(withBlankInputs(SAMPLES.dropdownBlanks), 'Choose the words that rhyme.'),
  asked(withBlankInputs(SAMPLES.draggedBlanks), 'Put each word where it belongs.'),
]

const aboutLandscapes = () => [
  SAMPLES.typedLabels,
  asked(SAMPLES.dropdownLabels, 'Choose the name of each part of the landscape.'),
  asked(SAMPLES.draggedLabels, 'Drag the labels onto the picture.'),
]

/**
 * The star marks the right option, as in "*Nectar". The answers can be found in the text of
 * `BEES`.
 */
const aboutBees = () => [
  choice('What do worker bees collect from flowers?', ['Seeds', '*Nectar', 'Leaves']),
  choice('Why does a bee dance?', ['To keep warm', 'To wake the queen', '*To show the way']),
  claim('A hive has many queens.', false),
]

const aboutNumbers = () => [
  choice('Which of these is a prime number?', ['21', '27', '*29', '33']),
  choice('Round 4,649 to the nearest hundred.', ['*4,600', '4,650', '4,700']),
  claim('Every multiple of 6 is even.', true),
  sum('A box holds 12 eggs. How many are in 15 boxes?', 180),
  sum('How many minutes are there in two and a half hours?', 150),
  sum('What is 25% of 64?', 16),
]

const aboutEqualFractions = () => [
  choice('Which fraction is the same as one half?', ['2/3', '*4/8', '3/5']),
  choice('Which fraction is the same as 6/9?', ['*2/3', '3/4', '1/3']),
  choice('Write 10/15 in its simplest form.', ['5/10', '*2/3', '1/5']),
  claim('Three quarters are as much as six eighths.', true),
  claim('Two fifths are as much as five tenths.', false),
  sum('How many twelfths make one third?', 4),
  sum('Write three quarters as a decimal.', 0.75),
]

const aboutOrderedFractions = () => [
  choice('Which fraction is the smallest?', ['1/2', '1/3', '*1/5']),
  choice('Which fraction is closest to one whole?', ['3/4', '*9/10', '2/3']),
  choice('Which fraction lies between 1/4 and 1/2?', ['1/5', '*3/8', '5/8']),
  claim('Two thirds are more than three quarters.', false),
  claim('Five eighths are more than one half.', true),
]

const aboutShapes = () => [
  choice('How many sides has a hexagon?', ['5', '*6', '8']),
  claim('A triangle can have two right angles.', false),
  sum('Two angles of a triangle measure 65° and 48°. How large is the third?', 67),
  choice('What is an angle of less than 90° called?', ['*Acute', 'Obtuse', 'Straight']),
]
