/**
 * Completes partial response records, so that readers find every listed field at every depth. Each
 * factory is a function made of default values and, for nested records, of other factories;
 * calling the outer one runs the inner ones on its parts. Small factories are declared before the
 * larger ones that contain them, because they are passed as values while the module loads.
 */
type Fields = Record<string, unknown>
type Factory<Filled = Fields> = (input?: object | null) => Filled

const texts = (...names: string[]) => Object.fromEntries(names.map((name) => [name, '']))
const numbers = (...names: string[]) => Object.fromEntries(names.map((name) => [name, 0]))
const flags = (...names: string[]) => Object.fromEntries(names.map((name) => [name, false]))

/** Lays the input over the defaults. Each of `parts` is a nested record, or in brackets a list of them. */
function factory(defaults: Fields, parts: Record<string, Factory | [Factory]> = {}): Factory {
  // Works on a fresh object at each call, so neither the shared defaults nor the input is changed.
  // Fields that have no default are passed on as they came.
  return (input) => {
    // An explicit undefined would otherwise overwrite the default. Null is kept, so a plain field
    // given as null stays null.
    const given = Object.entries(input ?? {}).filter(([, value]) => value !== undefined)
    const filled = { ...defaults, ...Object.fromEntries(given) }
    for (const [name, fill] of Object.entries(parts)) {
      // What is no array becomes an empty list. A missing or null record becomes {} through
      // Object(), and so comes out with all its defaults: `level: null` gives { id: '', name: ''
      // }.
      const part = filled[name]
      if (Array.isArray(fill)) filled[name] = (Array.isArray(part) ? part : []).map(fill[0])
      else filled[name] = fill(Object(part))
    }
    return filled
  }
}

const refCode = factory(texts('id', 'name'))

const option = factory({
  ...texts('activityId', 'cardJson', 'feedback', 'id', 'matchingContainerName', 'optionText'),
  ...numbers('correctOptionScore', 'displaySeqNumber', 'inCorrectOptionScore', 'tolerance'),
  ...flags('active', 'correct', 'math'),
})

const taxonomyCategory = factory(texts('id', 'taxonomyCategoryId', 'taxonomyId'), {
  taxonomyCategorySubCategories: [refCode],
})

/**
 * The sub-questions in `activities` are not among the parts, so they pass through unfilled.
 */
const question = factory(
  {
    ...texts('activityBankId', 'activityBankItemId', 'assessmentId', 'assessmentSectionId', 'commonCoreStandard'),
    ...texts('correctAnswer', 'correctFeedback', 'id', 'incorrectFeedback', 'instructions', 'tags'),
    ...numbers('allowedTime', 'maxLength', 'maxScore', 'noOfDecimals', 'score', 'sortSeq'),
    ...flags('assignCorrectAnswer', 'caseSensitiveScoring', 'deleted', 'math', 'randomizeOptions'),
    ...flags('showFeedback', 'showIncorrectFeedback'),
  },
  {
    activityOptions: [option],
    activityType: refCode,
    difficultyLevelCode: refCode,
    level: refCode,
    optionSourceCode: refCode,
    optionSourceType: refCode,
    scoringOptionCode: refCode,
    subject: refCode,
    gradeLevels: [refCode],
    learningStandardItems: [factory(texts('code', 'id'))],
    passage: factory(texts('id', 'title')),
    taxonomyCategories: [taxonomyCategory],
  },
)

/**
 * These are the wire names, including the spelling of macthingContainerAnswer that
 * resultSchemas.ts maps from. Correcting it here would leave the field that arrives without its
 * default.
 */
const response = factory(
  {
    ...texts('activityResponseStatus', 'activityScoreStatus', 'answer', 'jsonAnswer', 'responseTime'),
    studentAssessmentActivityId: '',
    score: 0,
  },
  { optionAnswers: [factory(texts('activityOptionId', 'macthingContainerAnswer', 'matchingContainerName'))] },
)

/**
 * Used for a student's own record and again for each entry in the list of responses. Sharing it is
 * possible because a factory copies its defaults.
 */
const STUDENT = texts('assessmentToken', 'firstName', 'lastName', 'studentAssessmentToken', 'studentId')

/** All students' responses to one question, with every field present. */
export const allStudentResponsesForActivityFactory = factory(
  {},
  { question, studentResponses: [factory(STUDENT, { responses: [response] })] },
)

/** One student's responses to a whole assessment, with every field present. */
export const studentResponseForAssessmentFactory = factory(STUDENT, {
  responses: [factory(STUDENT, { question, responses: [response] })],
})
