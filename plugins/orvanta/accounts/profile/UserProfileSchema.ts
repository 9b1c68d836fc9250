/*
 * Describes the shape of a user's profile as a schema that exists at run time, and derives the
 * static type from it. Small schemas for codes, subjects, levels, classroom and location are built
 * first, because the profile schema reads them as soon as the module runs. A schema in square
 * brackets stands for a list of such records, a bare one for a single nested record.
 */
import { build, type RecordOf } from '#foundation/records/Schema.ts'

const ReferenceCodeSchema = build({ id: String, name: String, code: String, description: String, shortName: String })

const SubjectSchema = build({ id: String, code: String, title: String, description: String, tags: String })

const EducationLevelSchema = build({ id: String, name: String, description: String })

const ClassroomSchema = build({
  id: String,
  deviceTypes: String,
  deviceAllocation: ReferenceCodeSchema,
  randomDevice: Boolean,
  bringDevice: Boolean,
  sameClass: Boolean,
})

const LocationSchema = build({
  country: ReferenceCodeSchema,
  state: ReferenceCodeSchema,
  city: String,
  postalCode: String,
})

/** What a user tells of themselves and their work. */
export const UserProfileSchema = build({
  globalId: String,
  firstName: String,
  lastName: String,
  middleName: String,
  displayName: String,
  publicName: String,
  locationText: String,
  email: String,
  emailOptIn: String,
  avatarPath: String,
  professionalTitle: ReferenceCodeSchema,
  roleStartYear: Number,
  workLocationType: ReferenceCodeSchema,
  subjects: [SubjectSchema],
  educationLevels: [EducationLevelSchema],
  languages: [ReferenceCodeSchema],
  classroom: ClassroomSchema,
  location: LocationSchema,
  otherInterest: String,
  bio: String,
  companyName: String,
  logoPath: String,
  bannerColor: String,
  bannerPath: String,
  slogan: String,
  websiteUrl: String,
  description: String,
  otherInfo: String,
  editable: Boolean,
  hasPassword: Boolean,
})

/**
 * Derived and not written by hand: a field added to or removed from the schema changes this type
 * with it.
 */
export type UserProfile = RecordOf<typeof UserProfileSchema>
