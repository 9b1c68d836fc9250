import { readClassCode } from '../locale/readClassCode.ts'

type Check = () => boolean
type Checks = Check | readonly Checks[]

const LOCAL_PART = String.raw`(?:[^<>()[\]\\.,;:@"\s]+(?:\.[^<>()[\]\\.,;:@"\s]+)*|".+")`
const DOMAIN = String.raw`(?:\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[A-Za-z\d-]+\.)+[A-Za-z]{2,})`
const EMAIL = new RegExp(`^${LOCAL_PART}@${DOMAIN}$`)

/** Small checks of what people type. */
export const Validators = {
  isValidClassCode: (value: unknown): boolean => typeof value === 'string' && /^[A-Z\d]{5}$/.test(readClassCode(value)),

  /** Of a list, empty entries don't count. */
  email: (value: unknown): boolean =>
    Array.isArray(value)
      ? value.every((one) => one === undefined || one === null || one === '' || isEmail(one))
      : isEmail(value),

  optional: (value: unknown): boolean => !value,
  required: (value: unknown): boolean => Boolean(value),

  /** Runs the checks in order up to the first that fails. */
  all: (...checks: Checks[]): boolean => checks.every((check) => (isList(check) ? Validators.all(...check) : check())),
}

function isEmail(value: unknown): boolean {
  return typeof value === 'string' && EMAIL.test(value)
}

function isList(checks: Checks): checks is readonly Checks[] {
  return Array.isArray(checks)
}
