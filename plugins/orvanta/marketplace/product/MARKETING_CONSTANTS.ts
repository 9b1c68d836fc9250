/*
 * Gathers the string identifiers of actions, page sections and payment states that other code
 * compares or links with, and the test for a paid order. Two small builders make the repetitive
 * ones. `positions` numbers its names from 1 in the order given, so the prefix 'lm-manage-' with
 * 'classes-groups' and 'courses' gives `POS1` as 'lm-manage-classes-groups' and `POS2` as
 * 'lm-manage-courses'. Reordering the names therefore changes what each key means. Its result is
 * typed by string keys, so the type doesn't tell which positions exist.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'
import { STOREFRONT_CONSTANTS } from '../storefront/STOREFRONT_CONSTANTS.ts'

/**
 * `showMe('lesson')` gives 'show-me-how-lesson'. The result is typed as a plain string, so the `as
 * const` further down doesn't narrow these values as it does the literals written out.
 */
const showMe = (what: string) => `show-me-how-${what}`

/** `POS1`, `POS2` and so on. */
const positions = (prefix: string, ...names: (string | number)[]): Readonly<Record<string, string>> =>
  Object.fromEntries(names.map((name, index) => [`POS${index + 1}`, `${prefix}${name}`]))

/** What the links of the product page and of the marketing pages both do. */
export const SHARED_ACTIONS = {
  CREATE: {
    LESSON: 'create-lesson',
    ASSESSMENT: 'create-assessment',
    ASSIGNMENT: 'create-assignment',
    COURSE: 'create-course',
    LEARNING_PACK: 'create-learning-pack',
    ITEM_BANK: 'create-itembank',
  },
  DELIVER: { LESSON: 'deliver-lesson', ASSESSMENT: 'deliver-assessment', ASSIGNMENT: 'deliver-assignment' },
  MANAGE: { CLASSES_GROUPS: 'manage-classes-groups', COURSES: 'manage-courses', MY_RESOURCES: 'manage-my-resources' },
  PRODUCT: {
    ADD_TO_RESOURCES: 'add-to-resources',
    SHARE_VIA_EMAIL: 'SHARE_VIA_EMAIL',
    PRESENT: 'present',
    DOWNLOAD: 'download',
    LOGIN_TO_ADD: 'login-to-add',
    LOGIN_TO_DOWNLOAD: 'login-to-download',
  },
} as const

/**
 * Spread into both `CREATE` and `DELIVER`, so the two groups share these strings, and `COLLAB`
 * builds the same one for lessons. A handler that gets only the string can't tell from which group
 * it came.
 */
const SHOW_ME_WORK = {
  SHOW_ME_LESSON: showMe('lesson'),
  SHOW_ME_ASSESSMENT: showMe('assessment'),
  SHOW_ME_ASSIGNMENT: showMe('assignment'),
}

/** The identifiers of the home and marketing pages, and the states of a payment. */
export const MARKETING_CONSTANTS = {
  ACTIONS: {
    AWARD: { SHOW_ME_AWARD: showMe('award') },
    COLLAB: {
      SHOW_ME_CHAT: showMe('chat'),
      SHOW_ME_TEACHER_SPACE: showMe('teacher-space'),
      SHOW_ME_LESSON: showMe('lesson'),
    },
    CREATE: {
      ...SHARED_ACTIONS.CREATE,
      ...SHOW_ME_WORK,
      SHOW_ME_COURSE: showMe('course'),
      SHOW_ME_LEARNING_PACK: showMe('learning-pack'),
      SHOW_ME_ITEM_BANK: showMe('item-bank'),
    },
    DELIVER: { ...SHARED_ACTIONS.DELIVER, ...SHOW_ME_WORK },
    MANAGE: {
      ...SHARED_ACTIONS.MANAGE,
      SHOW_ME_CLASSES_GROUPS: showMe('classes-groups'),
      SHOW_ME_COURSES: showMe('courses'),
      SHOW_ME_MY_RESOURCES: showMe('my-resources'),
    },
    REPORT: {
      SHOW_ME_PERFORMANCE: showMe('performance'),
      SHOW_ME_ITEM_ANALYSIS: showMe('item-analysis'),
      SHOW_ME_USAGE: showMe('my-usage'),
    },
    PRODUCT: SHARED_ACTIONS.PRODUCT,
  },
  PAGE_SECTIONS: {
    LEARN_MORE: {
      REWARD: 'lm-reward',
      REWARD_ITEMS: positions('lm-reward-', 'badges'),
      COLLAB: 'lm-collaborate',
      COLLAB_ITEMS: positions('lm-collaborate-', 'chat', 'teacher-space', 'lesson'),
      CREATE: 'lm-create',
      CREATE_ITEMS: positions(
        'lm-create-',
        'lesson',
        'assessment',
        'assignment',
        'course',
        'learning-pack',
        'item-bank',
      ),
      DELIVER: 'lm-deliver',
      DELIVER_ITEMS: positions('lm-deliver-', 'lesson', 'assessment', 'assignment'),
      MANAGE: 'lm-manage',
      MANAGE_ITEMS: positions('lm-manage-', 'classes-groups', 'courses', 'my-resources'),
      REPORT: 'lm-report',
      REPORT_ITEMS: positions('lm-report-', 'performance', 'item-analysis', 'usage'),
    },
    HOME_PAGE_EXT: {
      TAB_POS1: 'hp-tab-create',
      TAB_POS2: 'hp-tab-deliver',
      TAB_POS3: 'hp-tab-collaborate',
      TAB_POS4: 'hp-tab-reward',
      PROMO_AREA1: 'hp-ext-promo-area1',
    },
    HOME_PAGE_INT: {
      PROMO_AREA1: 'hp-int-promo-area1',
      PROMO_AREA2: 'hp-int-promo-area2',
      PROMO_AREA3: 'hp-int-promo-area3',
    },
    OV_DESKTOP: positions('ov-desktop-pos', 1, 2, 3, 4, 5),
  },
  CMS_PAGES: { TESTIMONIALS: 'testimonial/tmpl/testimonials', AWARD: 'award/tmpl/Image1', PLANS: 'pricinggroup' },
  PAYMENT_STATUS: namesOf('PENDING', 'PAID', 'CHAIN_PAID', 'REFUNDED', 'FAILED'),
  PROFILE_TYPES: STOREFRONT_CONSTANTS.PROFILE_TYPES,
} as const

/**
 * True for either of the two paid states; a missing status, a pending one and a refunded one all
 * give false. `CheckoutResult` relies on it to decide between the success dialog and the notice of
 * a pending payment.
 */
export function isPaidStatus(status?: string): boolean {
  const { PAID, CHAIN_PAID } = MARKETING_CONSTANTS.PAYMENT_STATUS
  return status === PAID || status === CHAIN_PAID
}
