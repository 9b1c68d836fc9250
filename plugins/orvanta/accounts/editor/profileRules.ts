import { SIGN_UP_LIMITS } from '#tenant-server/contract/registration.ts'

/** What a text must be. Only `required` holds for the empty one. */
export interface TextRule {
  required?: boolean
  minLength?: number
  maxLength?: number
  pattern?: RegExp
}

export type TextFault = keyof TextRule

const NAME = { required: true, maxLength: SIGN_UP_LIMITS.name }
const SHOWN_NAME = { minLength: 5, maxLength: 40 }
const RICH_TEXT = { maxLength: 20_000 }

/** The texts of every member of staff. The forms and the school's server go by the same rules. */
export const PERSON_TEXTS = {
  firstName: NAME,
  lastName: NAME,
  displayName: SHOWN_NAME,
  bio: { maxLength: 1000 },
} satisfies Record<string, TextRule>

export const PUBLISHER_TEXTS = {
  publicName: SHOWN_NAME,
  companyName: { maxLength: 80 },
  slogan: { maxLength: 140 },
  websiteUrl: { maxLength: 255, pattern: /^https?:\/\/[^\s/]+\S*$/i },
  locationText: { maxLength: 100 },
  description: RICH_TEXT,
  otherInfo: RICH_TEXT,
  bannerColor: { pattern: /^#[\da-f]{6}$/i },
} satisfies Record<string, TextRule>

export const LOCATION_TEXTS = { city: { maxLength: 100 }, postalCode: { maxLength: 20 } } satisfies Record<
  string,
  TextRule
>

export const FIRST_START_YEAR = 1960

/** The ids of the profile's own choices. Their texts stand under the same names. */
export const PROFILE_CHOICES = {
  staffTitles: ['TEACHER', 'ASSISTANT', 'TRAINEE', 'DEPARTMENT_HEAD', 'PRINCIPAL', 'LIBRARIAN', 'TECHNOLOGY', 'OTHER'],
  workplaces: ['PRESCHOOL', 'ELEMENTARY', 'MIDDLE', 'HIGH', 'COLLEGE', 'DISTRICT', 'OTHER'],
  deviceAllocations: ['ONE_EACH', 'SHARED', 'NONE'],
  deviceTypes: ['DESKTOP', 'LAPTOP', 'TABLET', 'PHONE', 'HANDSET'],
} as const

/** The first rule that a text breaks. Blanks at its ends don't count. */
export function findTextFault(rule: TextRule, typed: string): TextFault | undefined {
  const text = typed.trim()
  if (text === '') return rule.required ? 'required' : undefined
  if (rule.maxLength && text.length > rule.maxLength) return 'maxLength'
  if (rule.minLength && text.length < rule.minLength) return 'minLength'
  return rule.pattern?.test(text) === false ? 'pattern' : undefined
}
