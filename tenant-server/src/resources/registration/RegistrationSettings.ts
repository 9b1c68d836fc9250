import { z } from 'zod'
import type { Settings } from '../../http/resource.ts'
import { readSettingsFile } from '../../readSettingsFile.ts'

const KIND = z.enum(['teacher', 'student'])
const RECAPTCHA = z.object({ siteKey: z.string().min(1), secretKey: z.string().min(1), verifyUrl: z.url().optional() })

export type SignUpKind = z.output<typeof KIND>
/** The school's keys at the service. */
export type RecaptchaSettings = z.output<typeof RECAPTCHA>

/** A teacher confirms by mail, so without mail none can sign up. */
export function isSignUpOn({ registration = [], mail }: Settings, kind: SignUpKind): boolean {
  return registration.includes(kind) && (kind === 'student' || mail !== undefined)
}

/** Reads what the operator has typed: kinds with commas between them. */
export function readSignUpKinds(typed: string): SignUpKind[] {
  const read = z.array(KIND).safeParse(typed.split(/[\s,]+/).filter(Boolean))
  if (!read.success) throw new Error('--registration takes teacher, student, or both with a comma between.')
  return read.data
}

export function readRecaptchaSettings(file: string): RecaptchaSettings {
  return readSettingsFile(file, RECAPTCHA)
}
