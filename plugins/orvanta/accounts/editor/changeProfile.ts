/*
 * Turns a field's report into a new profile and carries edits over to a newer stored one. Both
 * functions return new objects and leave their arguments unchanged, which the store needs because
 * it tracks profiles by reference.
 */
import type { FieldChange, Profile } from './Profile.ts'

export const NO_CHOICE = 'defaultOption'
export const YES = '1'

type Mapping = (value: unknown, profile: Profile) => object

/**
 * No value gives an empty id instead of a missing one, so that the change shows as a difference: 0
 * becomes { id: '' }.
 */
const idOf = (value: unknown) => ({ id: value ? String(value) : '' })
/**
 * The other classroom values are copied along, since the result replaces the whole `classroom`
 * object.
 */
const inClassroom =
  (field: string, read: (value: unknown) => unknown): Mapping =>
  (value, { classroom }) => ({ classroom: { ...classroom, [field]: read(value) } })
const inLocation =
  (fields: (value: unknown) => object): Mapping =>
  (value, { location }) => ({ location: { ...location, ...fields(value) } })
const isYes = (value: unknown) => value === YES

/** The fields that have another name or shape in the record. */
const MAPPINGS: Record<string, Mapping> = {
  avatar: (avatarPath) => ({ avatarPath }),
  logo: (logoPath) => ({ logoPath }),
  staffTitle: (value) => ({ professionalTitle: idOf(value) }),
  teachingLevel: (value) => ({ workLocationType: idOf(value) }),
  // No choice is stored as 0; '2015' becomes the number 2015.
  roleStartYear: (value) => ({ roleStartYear: value === NO_CHOICE ? 0 : Number(value) }),
  staffEducationLevels: (educationLevels) => ({ educationLevels }),
  timeSpendWithStudents: inClassroom('sameClass', isYes),
  deviceAllocation: inClassroom('deviceAllocation', (code) => ({ code })),
  deviceSelection: inClassroom('randomDevice', isYes),
  ownDevice: inClassroom('bringDevice', isYes),
  deviceTypes: inClassroom('deviceTypes', (types) => [types].flat().join(';')),
  countryId: (value, profile) => {
    // From 'us' with 'ohio', a change to 'de' empties the state and keeps the city; choosing 'us'
    // again keeps 'ohio'.
    const country = idOf(value)
    // A state belongs to its country.
    const state = country.id === profile.location?.country?.id ? profile.location.state : idOf('')
    return { location: { ...profile.location, country, state } }
  },
  stateId: inLocation((value) => ({ state: idOf(value) })),
  city: inLocation((city) => ({ city })),
  postalCode: inLocation((postalCode) => ({ postalCode })),
}

/** The profile with what a field has reported. */
export function changeProfile(profile: Profile, { name, value }: FieldChange): Profile {
  // A field without a mapping is stored under its own name. The mapping gets the whole profile
  // because nested objects are rebuilt from it.
  return { ...profile, ...(MAPPINGS[name]?.(value, profile) ?? { [name]: value }) }
}

/** A newer stored profile, with what was edited since the older one on top. */
export function keepEdits(older: Profile, edited: Profile, newer: Profile): Profile {
  // Compared as JSON, since nested values may be new objects with equal content. An edit counts
  // per top-level field: a changed city brings the whole edited `location` along.
  const edits = Object.entries(edited).filter(
    ([name, value]) => JSON.stringify(value) !== JSON.stringify(Reflect.get(older, name)),
  )
  return { ...newer, ...Object.fromEntries(edits) }
}
