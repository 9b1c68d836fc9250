/** Who fills a class's list: the school's information system, the students by a class code, or the teacher. */
export const ROSTER_TYPES = {
  SIS: 'fcac12833fee11e4b2bf2cd05a8551b3',
  STUDENT: '0af10b953fef11e4b2bf2cd05a8551b3',
  TEACHER: '050f6d023fef11e4b2bf2cd05a8551b3',
} as const

/** What a tenant can switch on. Its configuration lists the ids of the features it has. */
export const FEATURES = {
  CLOUD: '9a5f1550b95149f689e2b069ed572350',
  FREE_SITE: '6b6acf744d8e4367a4323c966f76f55b',
  CONTENT_REPO: '6fe14e83b70a464a8cf7ebb2c7573cd8',
  MICRO_COMMUNITY: 'fb0e3e543bb54552a80e9a8271a928df',
  STANDARDS: 'dcbbf2f413e3482f8956ecee1deb8f78',
  PARENT_SERVICE: '6e9da862eeb4449bafc7c4f6e008ba66',
  SELF_SERVICE_OAUTH: 'ab2e9c8497654590a08df210f5f89efc',
  /** Whoever has forgotten the password gets a new one by mail. */
  PASSWORD_MAIL: '848b5513dd18495db66298040bae736f',
  /** Mails can be tried, but stay on the server. */
  KEPT_MAIL: '3c1f7a52d0b64e0c9a7be2f18d45c960',
  REGISTRATION: {
    TEACHER: 'aa655a16fba24404ae75f750d7f33ec8',
    STUDENT: '9ab9fa389d83419f8f3c6ac87ff2c831',
    OAUTH: '75d643c32da249a2a503d00458ef5ed9',
    OPT_IN: '8160bc6aa19d47888908be67f7ce368b',
    RECAPTCHA: 'ebf763385ecf438681ac46138a36fc4f',
  },
  /** A kind of class list is on when the tenant has the feature of the same id. */
  ROSTER: ROSTER_TYPES,
  CLASS: {
    ASSIGNMENT: 'fba9532fda8f4a09a684eb647a1588bc',
    FUTURE_STUDENTS: 'f5d9614f84cc43c3b958e00738a0995d',
    BADGES: 'ea55e57d0fa54f618ae55ed298427d9e',
    COMMENT: 'b6705a50801c4db190e13ea818b1daa3',
  },
  SHARING: {
    EMAIL: 'df5547e5c6dd4983aa16d859bc2daf93',
    FACEBOOK: '6fcb7d1b8c7947a795b758f69892cd38',
    TWITTER: '124c19ab50484a3cad43de20c4370294',
  },
  MARKETPLACE: {
    STOREFRONT: '20d62a5061c846cfbe82c9d1f7b82ba7',
    PUBLISHERS: 'ac0012a42d3e4f6aab082618fee63521',
    PURCHASE_PAID: 'b266570af09e457ea0aafe857c55c20b',
    PUBLISH_PAID: '47ab15ada2a94e559f4c9b4190c3f438',
    SUBSCRIPTION: 'c07b77e4472947f5b0cdc608c0fd295a',
  },
} as const
