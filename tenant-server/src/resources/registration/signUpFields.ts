/*
 * Holds the field rules that the student and the teacher form share, and the checks that need
 * several fields or the records. Both forms spread the fields into their own, and both call
 * `checkNewcomer` on the values read. It returns nothing when all is well and throws a refusal at
 * the first check that fails.
 */
import { z } from 'zod'
import { Validators } from '#foundation/constants/Validators.ts'
import { isGoodPassword } from '#foundation/users/passwordRule.ts'
import { isLegibleName } from '#foundation/users/userNames.ts'
import { EMAIL_TIPS, REGISTRATION_REFUSALS, SIGN_UP_LIMITS } from '../../../contract/registration.ts'
import { cleanName } from '../../http/cleanName.ts'
import { line } from '../../http/fields.ts'
import type { Read } from '../../http/readFields.ts'
import { refusal } from '../../http/refusal.ts'
import type { Call } from '../../http/resource.ts'
import { isNameTaken } from './records.ts'

/**
 * Cleaning and trimming come before the length and legibility checks, so blanks at the ends don't
 * count towards the limit.
 */
const name = z.string().overwrite(cleanName).trim().max(SIGN_UP_LIMITS.name).refine(isLegibleName)

/** What everybody tells who signs up. Nothing in it names a role or a right. */
export const NEWCOMER_FIELDS = {
  username: z.string().overwrite(cleanName).trim().min(SIGN_UP_LIMITS.shortestUserName).max(SIGN_UP_LIMITS.userName),
  firstName: name,
  lastName: name,
  email: z.string().trim().max(SIGN_UP_LIMITS.email).default(''),
  password: line,
  confirmpassword: line,
  legal: z.literal(true),
}

/**
 * A form that sends no consents gets an empty list, which `wantsEmailTips` reads as a no.
 */
export const optIns = z
  .array(z.object({ optIn: z.boolean(), optInType: z.object({ id: line.optional(), code: line.optional() }) }))
  .max(10)
  .default([])

/**
 * One consent that is switched on is enough, and it may name the tips by id or by code.
 */
export function wantsEmailTips(consents: z.output<typeof optIns>): boolean {
  return consents.some(
    ({ optIn, optInType: { id, code } }) => optIn && (id === EMAIL_TIPS.id || code === EMAIL_TIPS.code),
  )
}

/** Call it again after a wait: somebody may have taken the name meanwhile. */
export function checkNewcomer(call: Call, sent: Read<typeof NEWCOMER_FIELDS>, needsEmail: boolean): void {
  const { username, email, password, confirmpassword } = sent
  if (!isGoodPassword(password)) throw refusal(400, 'error.password.rules.not.met').at('password')
  if (password !== confirmpassword) throw refusal(400, 'core.errors.fieldDoNotMatchError').at('confirmpassword')
  // With `needsEmail` false a blank address passes, but one that was typed must still be valid.
  if ((needsEmail || email) && !Validators.email(email)) throw refusal(400, REGISTRATION_REFUSALS.badEmail).at('email')
  if (isNameTaken(call, username, needsEmail ? email : undefined))
    throw refusal(409, REGISTRATION_REFUSALS.nameTaken).at('username')
}
