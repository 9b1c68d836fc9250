import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { fixedId } from '../referenceData/fixedId.ts'

const { CLASS, MARKETPLACE, ROSTER } = FEATURES

/** What this server can do for a school, and how an administrator's list names it. */
export const OFFERED_FEATURES = [
  feature(FEATURES.CLOUD, 'Cloud drive', 'Application'),
  feature(FEATURES.STANDARDS, 'Learning standards', 'Application'),
  feature(ROSTER.STUDENT, 'Students join by class code', 'Class lists'),
  feature(ROSTER.TEACHER, 'Teachers fill the list', 'Class lists'),
  feature(CLASS.ASSIGNMENT, 'Assignments', 'Classes'),
  feature(CLASS.FUTURE_STUDENTS, 'Assignments for students who join later', 'Classes'),
  feature(CLASS.BADGES, 'Badges', 'Classes'),
  feature(CLASS.COMMENT, 'Comments', 'Classes'),
  feature(MARKETPLACE.STOREFRONT, 'Marketplace', 'Marketplace'),
]

function feature(id: string, name: string, featureTypeName: string) {
  return { id, name, featureTypeId: fixedId('feature type', featureTypeName), featureTypeName }
}
