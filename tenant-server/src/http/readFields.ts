import { z } from 'zod'
import { refusal } from './refusal.ts'

/** What a body or a query must hold: a schema for each field, or one for the whole, such as a list. */
export type Fields = z.ZodRawShape | z.ZodType

/** What is read by such a description. A row without one reads nothing. */
export type Read<Described> = Described extends z.ZodType
  ? z.output<Described>
  : Described extends z.ZodRawShape
    ? z.output<z.ZodObject<{ -readonly [Name in keyof Described]: Described[Name] }>>
    : Record<never, never>

/** Fields of a body that are loosened. */
const MOST_LOOSE = 50
/** For what is refused whatever else is wrong with it. */
export const UNTIL_FAULT: z.core.ParseContextInternal<z.core.$ZodIssue> = { abortEarly: true }

const schemas = new WeakMap<Fields, z.ZodType>()

/**
 * Reads what a client has sent, or refuses it and names the field. Clients are loose, and queries are all text: where
 * the schema doesn't take a value as it is, null counts as absent, and "12", "true" and 7 as the kind that it expects.
 */
export function readFields<Described extends Fields>(fields: Described, source: unknown): Read<Described> {
  const schema = schemaOf(fields)
  const result = parse(schema, source)
  // The schema is the one that the description stands for.
  if (result.success) return result.data as Read<Described>
  const [issue] = result.error.issues
  const isTooLong = issue?.code === 'too_big' && issue.origin === 'string'
  throw refusal(400, isTooLong ? 'error.request.too.large' : 'error.invalid.request').at(issue?.path.join('.') ?? '')
}

function schemaOf(fields: Fields): z.ZodType {
  if (fields instanceof z.ZodType) return fields
  const schema = schemas.get(fields) ?? z.object(fields)
  schemas.set(fields, schema)
  return schema
}

/** Stops at the first fault, and loosens that field in all records of its list at once. */
function parse(schema: z.ZodType, source: unknown) {
  for (let loosened = 0; ; loosened++) {
    const result = schema.safeParse(source, UNTIL_FAULT)
    const issue = result.error?.issues[0]
    if (!issue || loosened === MOST_LOOSE) return result
    const place = issue.path.slice(0, -1)
    if (!loosen(place.reduce(ownField, source), issue)) return result
    const holders = place.reduce<unknown[]>((all, step) => all.flatMap((one) => alike(one, step)), [source])
    const name = issue.path.at(-1)!
    for (const holder of holders) {
      const names = Array.isArray(holder) ? holder.keys() : [name]
      for (const each of names) loosen(holder, issue, each)
    }
  }
}

/** All entries of a list, or one field of a record. */
function alike(holder: unknown, step: PropertyKey): unknown[] {
  return Array.isArray(holder) ? holder : [ownField(holder, step)]
}

/** Puts what the client meant in the place of the value at fault. False when there is no such thing. */
function loosen(holder: unknown, issue: z.core.$ZodIssue, name = issue.path.at(-1)): boolean {
  if (name === undefined || typeof holder !== 'object' || holder === null) return false
  const given = ownField(holder, name)
  if (given === null) return !Array.isArray(holder) && Reflect.deleteProperty(holder, name)
  if (issue.code !== 'invalid_type') return false
  if (given === '' && issue.expected !== 'string' && !Array.isArray(holder)) return Reflect.deleteProperty(holder, name)
  const meant = convert(given, issue.expected)
  return meant !== undefined && Reflect.set(holder, name, meant)
}

function convert(given: unknown, expected: string): unknown {
  if (expected === 'string') return typeof given === 'number' ? String(given) : undefined
  if (expected === 'boolean') return given === 'true' ? true : given === 'false' ? false : undefined
  const isNumber = expected === 'number' && typeof given === 'string' && given.trim() !== ''
  return isNumber && Number.isFinite(Number(given)) ? Number(given) : undefined
}

function ownField(holder: unknown, name: PropertyKey): unknown {
  const isThere = typeof holder === 'object' && holder !== null && Object.hasOwn(holder, name)
  return isThere ? Reflect.get(holder, name) : undefined
}
