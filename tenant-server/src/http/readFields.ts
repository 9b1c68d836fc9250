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

const schemas = new WeakMap<Fields, z.ZodType>()

/**
 * Reads what a client has sent, or refuses it and names the field. Clients are loose, and queries are all text: where
 * the schema doesn't take a value as it is, null counts as absent, and "12", "true" and 7 as the kind that it expects.
 */
export function readFields<Described extends Fields>(fields: Described, source: unknown): Read<Described> {
  const schema = schemaOf(fields)
  let result = schema.safeParse(source)
  const loosened = result.error?.issues.filter((issue) => loosen(source, issue))
  if (loosened?.length) result = schema.safeParse(source)
  // The schema is the one that the description stands for.
  if (result.success) return result.data as Read<Described>
  throw refusal(400, 'error.invalid.request').at(result.error.issues[0]?.path.join('.') ?? '')
}

function schemaOf(fields: Fields): z.ZodType {
  if (fields instanceof z.ZodType) return fields
  const schema = schemas.get(fields) ?? z.object(fields)
  schemas.set(fields, schema)
  return schema
}

/** Puts what the client meant in the place of the value at fault. False when there is no such thing. */
function loosen(source: unknown, issue: z.core.$ZodIssue): boolean {
  const name = issue.path.at(-1)
  const holder = issue.path.slice(0, -1).reduce(ownField, source)
  if (name === undefined || typeof holder !== 'object' || holder === null) return false
  const given = ownField(holder, name)
  if (given === null) return !Array.isArray(holder) && Reflect.deleteProperty(holder, name)
  if (issue.code !== 'invalid_type') return false
  if (given === '' && !Array.isArray(holder)) return Reflect.deleteProperty(holder, name)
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
