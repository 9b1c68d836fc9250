/** The back-end's lists of reference codes, each asked for by its type id. */
export const REFERENCE_TYPES = {
  DIFFICULTY_LEVELS: '87a939ae52c5476b9e0f7da337d68acf',
  COMPONENT_TYPES: 'a7fdfa9ec5fc4637925fa548d44304ef',
  LANGUAGES: 'ac7d7411935441f3854ff2f017775666',
  ASSESSMENT_TYPES: '61ad903dc98f467abb8a779333fc023c',
  QUESTION_TYPES: '4ed98bd196da4834b5f24de22da1736a',
  QUESTION_LEVELS: '0df7e7020b144a028f8d7dd115bf14e0',
  LIKERT_TYPES: 'f32f26f2ede0469a8b4db0f0d8b233b6',
  SCORING_OPTIONS: 'c824c5f8ef23440f9cc1d03738203ebb',
  RESPONSE_TYPES: '06c5f5de9e12438099da643e4df55a41',
  ASSIGNMENT_TYPES: 'c9d8380f0b9c4d35b0b1348736d4f2c8',
  ANSWER_OPTION_TYPES: '32f6020d68404ffe9b32db2e070595cc',
  COUNTRIES: '634c26880e7411e3a96224fd52351581',
  QUESTION_CATEGORIES: 'a50a50e32e5ec1e9ff398aff3821fff4',
  ANSWER_FLAG_REASONS: '84ccc3f0c9acd503faa61c9d3db5b4de',
  USER_STATUSES: '5b6f3fed560811e4b27c2cd05a8551b3',
} as const

export const TAXONOMIES = {
  BLOOMS: 'cc77a450d99443c29083bd84e5b2b207',
  DEPTH_OF_KNOWLEDGE: 'e146c41bbc1845eb8b94352284005ed8',
} as const

/** The country whose states are offered until another is chosen. */
export const DEFAULT_COUNTRY_ID = '059bb1ff0b5811e3a96224fd52351581'

/** The languages in which a resource can be said to be written. */
export const LANGUAGE_CODES =
  'ar cs da de el en en-GB es fi fr hu id it ja kk ko lt lv ms nb nl pl pt ru sv th tr uk vi zh-Hans zh-Hant'.split(' ')
