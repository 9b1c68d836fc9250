/*
 * Defines what a profile save may contain and carries it out. The schemas clean the texts and
 * check choices against the reference lists; saveProfile then checks what depends on the user,
 * such as publisher fields, text rules and the year. Only after that does it write: names to the
 * account, the banner's file id to its own column, and the rest into the details.
 */
import { z } from 'zod'
import {
  FIRST_START_YEAR,
  findTextFault,
  LOCATION_TEXTS,
  PERSON_TEXTS,
  PROFILE_CHOICES,
  PUBLISHER_TEXTS,
  type TextRule,
} from '#accounts/editor/profileRules.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { cleanName } from '../../http/cleanName.ts'
import { line } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import { cleanRichText } from '../../richText/cleanRichText.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { findFileIds } from '../files/findFileIds.ts'
import { findFile } from '../files/records.ts'
import { COUNTRIES, statesOf } from '../referenceData/countries.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { SUBJECT_LIST } from '../referenceData/subjects.ts'
import { readDetails, setProfileColumn } from './records.ts'

const TEXTS = { ...PERSON_TEXTS, ...PUBLISHER_TEXTS }
/**
 * These two hold HTML and go through cleanRichText before they are stored.
 */
const RICH_TEXTS: readonly string[] = ['description', 'otherInfo']
/**
 * The banner is not a text with a rule, so it has to be added to the names by hand.
 */
const OF_PUBLISHERS = [...Object.keys(PUBLISHER_TEXTS), 'bannerPath']

/**
 * Trimming turns a name of blanks into the empty text, which the rules then judge. Undefined means
 * that the field was not sent.
 */
const text = z.string().overwrite(cleanName).trim().optional()
/**
 * Checks only that the values are texts. Their rules wait for checkTexts, which needs to know the
 * user's present names.
 */
const textFields = <Name extends string>(rules: Record<Name, TextRule>) =>
  Object.fromEntries(Object.keys(rules).map((name) => [name, text])) as Record<Name, typeof text>

/** The empty text is no choice. */
const choice = (ids: readonly string[]) => line.refine((id) => id === '' || ids.includes(id)).default('')
/**
 * An object without an id gets the empty one and so clears the choice, whereas leaving out the
 * whole object keeps what is stored.
 */
const reference = (ids: readonly string[]) => z.object({ id: choice(ids) }).optional()

/** The school's own records of those that are named. */
const someOf = <Entry extends { id: string }>(list: readonly Entry[]) =>
  z
    .array(z.object({ id: choice(list.map(({ id }) => id)) }))
    .max(list.length)
    .transform((named) => list.filter((entry) => named.some(({ id }) => id === entry.id)))
    .optional()

/**
 * Used for each part of a list such as 'a;b'. An empty list splits into one empty part, which
 * passes as no choice.
 */
const deviceType = choice(PROFILE_CHOICES.deviceTypes)

/** All that a save can change. What it leaves out stays as it is. */
export const PROFILE_FIELDS = {
  globalId: line.optional(),
  ...textFields(TEXTS),
  bannerPath: line.optional(),
  professionalTitle: reference(PROFILE_CHOICES.staffTitles),
  workLocationType: reference(PROFILE_CHOICES.workplaces),
  roleStartYear: z.number().int().optional(),
  subjects: someOf(SUBJECT_LIST),
  educationLevels: someOf(EDUCATION_LEVELS),
  classroom: z
    .object({
      sameClass: z.boolean().optional(),
      randomDevice: z.boolean().optional(),
      bringDevice: z.boolean().optional(),
      deviceAllocation: z.object({ code: choice(PROFILE_CHOICES.deviceAllocations) }).optional(),
      deviceTypes: line
        .refine((types) => types.split(';').every((type) => deviceType.safeParse(type).success))
        .optional(),
    })
    .optional(),
  location: z
    .object({
      country: reference(COUNTRIES.map(({ id }) => id)),
      state: z.object({ id: line.default('') }).optional(),
      ...textFields(LOCATION_TEXTS),
    })
    .refine(({ country, state }) => !state?.id || statesOf(country?.id ?? '').some(({ id }) => id === state.id))
    .optional(),
}

type ProfileChange = Omit<Read<typeof PROFILE_FIELDS>, 'globalId'>

/** Changes the caller's own profile, whole or not at all. */
export function saveProfile(actor: Actor, change: ProfileChange): void {
  const { db, user, now } = actor
  // An empty text counts as given, so a teacher who sends an empty bannerPath is refused as well.
  const given = Object.entries(change).filter(([, value]) => value !== undefined)
  if (!user.userIsPublisher && given.some(([name]) => OF_PUBLISHERS.includes(name)))
    throw refusal(403, MESSAGE_KEYS.accessDenied)
  // The user is passed along so that unchanged names are let through. For the location nothing is
  // known to compare with, so each text sent is checked.
  checkTexts(TEXTS, change, user)
  checkTexts(LOCATION_TEXTS, change.location ?? {})
  // A missing year and 0 both skip the range check.
  const year = change.roleStartYear
  // Where the user is, the next year may have begun.
  if (year && (year < FIRST_START_YEAR || year > new Date(now).getFullYear() + 1)) throw invalid('roleStartYear')

  const cleaned = given.map(([name, value]) => [name, RICH_TEXTS.includes(name) ? cleanRichText(String(value)) : value])
  // Names that were not sent fall back to the present ones, as the update below writes both.
  // Taking them and bannerPath out here keeps them from being stored in the details too.
  const { firstName = user.firstName, lastName = user.lastName, bannerPath, ...details } = Object.fromEntries(cleaned)
  // readBannerId may still refuse after the names and details have been written, so all the writes
  // belong in one unit.
  db.together(() => {
    db.run(
      'UPDATE account SET first_name = ?, last_name = ?, updated_at = ? WHERE id = ?',
      firstName,
      lastName,
      now,
      user.id,
    )
    // The merge goes one level deep: a location of only a city replaces the stored location
    // together with its country and state.
    setProfileColumn(db, user.id, 'details', JSON.stringify({ ...readDetails(db, user.id), ...details }))
    if (bannerPath !== undefined) setProfileColumn(db, user.id, 'banner_id', readBannerId(actor, bannerPath))
  })
}

/** A name that the school or a provider has given may break a rule: it passes for as long as it stays. */
function checkTexts(rules: Record<string, TextRule>, sent: object, known: object = {}): void {
  for (const [name, rule] of Object.entries(rules)) {
    const value: string | undefined = Reflect.get(sent, name)
    // With '' stored as the last name, '' passes and ' ' does too once trimmed, but another name
    // that breaks the rule is refused with its field.
    if (value !== undefined && value !== Reflect.get(known, name) && findTextFault(rule, value)) throw invalid(name)
  }
}

/** Everybody will see it, so it must be a picture that the caller has brought. */
function readBannerId({ db, user }: Actor, path: string): string | null {
  // The empty path takes the banner away.
  if (path === '') return null
  const file = findFile(db, findFileIds(path)[0] ?? '')
  // If the path names no known file, the owner is undefined and differs from the caller's id, so
  // this one condition covers a missing file as well as a foreign one.
  if (file?.ownerId !== user.id || !file.type.startsWith('image/')) throw invalid('bannerPath')
  return file.id
}

/**
 * Names the field at fault along with the refusal.
 */
const invalid = (field: string) => refusal(400, 'error.invalid.request').at(field)
