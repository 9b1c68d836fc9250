/*
 * Lists the features that clients are told the school has. A fixed part is built once when the
 * module loads; offeredFeatures adds to it on each call what the settings allow. The list is more
 * than a display: saveClass accepts a new roster type only if its id is found here, so dropping a
 * roster entry would stop classes of that type from being made.
 */
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import type { Settings } from '../../http/resource.ts'
import { fixedId } from '../referenceData/fixedId.ts'
import { isSignUpOn } from '../registration/RegistrationSettings.ts'

const { CLASS, MARKETPLACE, REGISTRATION, ROSTER } = FEATURES

/** What this server can do for every school, and how an administrator's list names it. */
const ALWAYS = [
  feature(FEATURES.CLOUD, 'Cloud drive', 'Application'),
  feature(FEATURES.MICRO_COMMUNITY, 'Shared folders', 'Application'),
  feature(FEATURES.STANDARDS, 'Learning standards', 'Application'),
  feature(FEATURES.SELF_SERVICE_OAUTH, 'Sign-in providers of the school', 'Accounts'),
  feature(ROSTER.STUDENT, 'Students join by class code', 'Class lists'),
  feature(ROSTER.TEACHER, 'Teachers fill the list', 'Class lists'),
  feature(CLASS.ASSIGNMENT, 'Assignments', 'Classes'),
  feature(CLASS.FUTURE_STUDENTS, 'Assignments for students who join later', 'Classes'),
  feature(CLASS.BADGES, 'Badges', 'Classes'),
  feature(CLASS.COMMENT, 'Comments', 'Classes'),
  feature(MARKETPLACE.STOREFRONT, 'Marketplace', 'Marketplace'),
  feature(MARKETPLACE.PUBLISHERS, 'Accounts of publishers', 'Marketplace'),
  feature(MARKETPLACE.SUBSCRIPTION, 'Subscriptions', 'Marketplace'),
]

/** The rest depends on how the server was started. */
export function offeredFeatures(settings: Settings) {
  const { mail, keepsMails, signInProviders, payments, recaptcha } = settings
  // One provider that makes new accounts is enough. A provider without newAccounts counts as one
  // with an empty list, so [{}, { newAccounts: ['student'] }] gives true and [{}] gives false.
  const takesNewcomers = signInProviders.some(({ newAccounts = [] }) => newAccounts.length > 0)
  // Each condition spreads either its entries or an empty array, so a feature that is off is
  // absent from the list, not marked as off.
  return [
    ...ALWAYS,
    ...(mail
      ? [
          feature(FEATURES.PASSWORD_MAIL, 'New passwords by mail', 'Accounts'),
          feature(FEATURES.SHARING.EMAIL, 'Sharing by mail', 'Application'),
          feature(FEATURES.PARENT_SERVICE, 'Invitations for parents', 'Classes'),
        ]
      : []),
    ...(keepsMails ? [feature(FEATURES.KEPT_MAIL, 'Mails stay on the server', 'Application')] : []),
    ...(payments
      ? [
          feature(MARKETPLACE.PURCHASE_PAID, 'Buying', 'Marketplace'),
          feature(MARKETPLACE.PUBLISH_PAID, 'Selling', 'Marketplace'),
        ]
      : []),
    ...(isSignUpOn(settings, 'teacher') ? [feature(REGISTRATION.TEACHER, 'Teachers sign up', 'Accounts')] : []),
    ...(isSignUpOn(settings, 'student') ? [feature(REGISTRATION.STUDENT, 'Students sign up', 'Accounts')] : []),
    ...(recaptcha ? [feature(REGISTRATION.RECAPTCHA, 'reCAPTCHA', 'Accounts')] : []),
    ...(takesNewcomers
      ? [
          feature(REGISTRATION.OAUTH, 'Accounts made at the first sign-in', 'Accounts'),
          feature(REGISTRATION.OPT_IN, 'Terms accepted before the first sign-in', 'Accounts'),
        ]
      : []),
  ]
}

/**
 * Has to stay a function declaration: ALWAYS calls it while the module loads, above this line,
 * where a const would not be set yet.
 */
function feature(id: string, name: string, featureTypeName: string) {
  // The type's id is derived from its name, so entries belong together by spelling: a new one for
  // accounts has to say 'Accounts' exactly.
  return { id, name, featureTypeId: fixedId('feature type', featureTypeName), featureTypeName }
}
