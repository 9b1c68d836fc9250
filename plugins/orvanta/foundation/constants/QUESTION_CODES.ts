/** The reference codes that every question carries. Screens compare the ids, pickers show the names. */
export const QUESTION_TYPES = {
  MULTIPLE_CHOICE: { id: '8755bfc923cb492094df5c842a30da5f', name: 'Multiple Choice' },
  TRUE_FALSE: { id: '3c476afbcfce45eda0b44df4737c3d27', name: 'True or False' },
  SHORT_TEXT: { id: '6efc81c52cfe4502976de55df9af2f89', name: 'Short Answer' },
  LONG_TEXT: { id: '5a29040a44654a18a32e98bdef3fff1a', name: 'Essay' },
  NUMBER: { id: '24e7bda40c4140f896648511a5782466', name: 'Number' },
  MATH_FORMULA: { id: '9f31dd1a55374c49a3127b8f94a1f1a6', name: 'Math' },
  CLOZE: { id: '49b18d54c53e4f359fbb4d326c836b15', name: 'Fill in the Blank' },
  SORT: { id: 'be8a3a7f5d624a798ec54900385a9eb8', name: 'Sort' },
  CHOICE_LISTS: { id: '15a7ed7c2f1548da82749740c81edc29', name: 'Match List' },
  CHOICE_MATRIX: { id: '5fe66b61e6904020b362c8835875c895', name: 'Choice Matrix' },
  LABEL_AN_IMAGE: { id: 'e98c1482ab224444bd996190cf0a12aa', name: 'Label an Image' },
  LIKERT_SCALE: { id: 'c80eb89f2c7240fb83d53069bf4c1f2c', name: 'Likert Scale' },
  CREATIVE_RESPONSE: { id: '5446bd7896d54c7d84e2aeb75904ddab', name: 'Creative Response' },
  WORD_SEED: { id: 'cfd9a136d9c44699ae1d7f489f6c513b', name: 'Word Seed' },
} as const

/** Level n is the n-th entry; a question without a level has the first. */
export const QUESTION_LEVELS = [
  { id: 'deccf44e5b1f4feeb1ba5bc7f7c858d5', name: '1' },
  { id: 'd16e8b731d5a425c98f3c90f93ac05b6', name: '2' },
  { id: 'd863e84139b149e6853f0e0b2507a703', name: '3' },
  { id: '12685726b5534accb3c36c358408fc7b', name: '4' },
  { id: '0b221d67319a4034a1a82f4f1ae92159', name: '5' },
] as const

/**
 * The scales that a Likert question can use. The question type itself is
 * `QUESTION_TYPES.LIKERT_SCALE`, whose id is none of these, so the two can't stand in for each
 * other in a comparison. Code picks an entry by its key, while `id` is the value to compare and
 * `name` the English label. `as const` gives each id its own literal type and makes the entries
 * read-only for the type checker, but doesn't freeze them at run time.
 */
export const LIKERT_SCALES = {
  AGREEMENT: { id: 'ab9aa62ec0334134ad4be0b42864400a', name: 'Agreement' },
  CONFIDENCE: { id: '8da7a55c2c63498fa07f7720c7dc2279', name: 'Confidence' },
  CUSTOM: { id: '21fd4308f30947e5849412a52bc20c1a', name: 'Custom' },
  FREQUENCY: { id: '5c933510612945fb8902be30f19395b2', name: 'Frequency' },
  QUALITY: { id: 'ed9c5238fdec4363884bcf940c77aad9', name: 'Quality' },
  SATISFACTION: { id: '4240e69bda504aa1a98b21705e53d79c', name: 'Satisfaction' },
} as const

/**
 * Each way of scoring has an id of its own, so a comparison with `SCORED.id` doesn't cover
 * `SCORED_PER_OPTION`; code that means both has to test both. `CONSTANTS.SCORE_STATUS.SCORED` is
 * the word "SCORED" and never equals the id here. Keys can't be worked out from the names either:
 * `UNSCORED` is shown as "Not scored".
 */
export const SCORING_OPTIONS = {
  SCORED: { id: '7f188503e945400aab3d42910dac9207', name: 'Scored' },
  SCORED_PER_OPTION: { id: '31b757cf1db34b43bedaab97ff399f4d', name: 'Scored per option' },
  UNSCORED: { id: 'fbef6017375946af827b915c60e3f928', name: 'Not scored' },
} as const

/** How many answers a student may choose; 0 stands for any number. */
export const RESPONSE_COUNTS = [
  { id: '4ae07aeb9a934bf8b2ee9754a33b64e9', name: 'Any number', count: 0 },
  { id: '3469ffee35a841be9f271112ffefee78', name: '1', count: 1 },
  { id: 'd47538874ccd444ab86e40454ce1cc8e', name: '2', count: 2 },
  { id: 'ff1c7800c352409cb896ac896c09740a', name: '3', count: 3 },
  { id: 'f9a26a53b3fa4b2a8c51c90c2b3dc20b', name: '4', count: 4 },
  { id: '1f4f252b561041f5aaeced4577c145c0', name: '5', count: 5 },
  { id: '77aefb040346455b9866008cbee48b5f', name: '6', count: 6 },
] as const

/** How a student fills a gap or a label. */
export const ANSWER_OPTION_TYPES = {
  DRAG_AND_DROP: { id: 'd7a2ea6b663d4872b8ce238ff937e4f8', name: 'Drag & Drop', code: 'DRAG_AND_DROP' },
  DROPDOWN: { id: 'f2adbabc2a0d40e59cdb3e9f7c26787d', name: 'Dropdown', code: 'DROPDOWN' },
  SHORT_TEXT: { id: 'eea3bfb1f89943a8996811a9af9c8485', name: 'Short Text', code: 'SHORT_TEXT' },
} as const

/**
 * A bare id, without the `name` that the entries above have. It occurs in none of this module's
 * lists, and it differs from `REFERENCE_TYPES.ASSESSMENT_TYPES`, which is the id of a whole list.
 */
export const DEFAULT_ASSESSMENT_TYPE_ID = '597f782493b54204b0ec8801e167da2b'
