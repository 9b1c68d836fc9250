import { readJsonText } from './readJsonText.ts'

/** The kind of a field that a schema passes on as it came: `Object as Carries<Styles>` tells the compiler what it is. */
export interface Carries<T> {
  new (...args: never[]): unknown
  readonly __carries?: T
}

type Operation = (...args: never[]) => unknown
type AnyObject = Record<string, unknown>

interface AnySchema {
  (source?: unknown, keepExtra?: boolean): unknown
  readonly __isSchema: true
  readonly config: object
  optimize(source?: unknown, keepExtra?: boolean): AnyObject
}

/** What a field holds. A plain function is an operation of the record: every record has it, and it is never sent. */
export type Kind =
  | StringConstructor
  | NumberConstructor
  | BooleanConstructor
  | ObjectConstructor
  | ArrayConstructor
  | DateConstructor
  | Carries<unknown>
  | AnySchema
  | Operation

export interface FieldOptions {
  type?: Kind | readonly Kind[]
  /** The name under which the back-end sends the field. */
  map?: string
  default?: unknown
  /** The field travels as JSON text. */
  json?: boolean
}

export type Field = Kind | readonly Kind[] | FieldOptions
export type Config = { readonly [field: string]: Field }

type General<K> = K extends DateConstructor
  ? unknown
  : K extends ArrayConstructor
    ? unknown[]
    : K extends ObjectConstructor
      ? AnyObject
      : K extends Carries<infer T>
        ? T
        : K

type ValueOf<K> = K extends StringConstructor
  ? string
  : K extends NumberConstructor
    ? number
    : K extends BooleanConstructor
      ? boolean
      : K extends AnySchema
        ? RecordOf<K>
        : General<K>

type TypeOf<F> = F extends { type: infer T } ? T : F extends Kind | readonly Kind[] ? F : StringConstructor

type FieldValue<F> = F extends { json: true }
  ? TypeOf<F> extends StringConstructor
    ? unknown
    : TypeOf<F> extends readonly (infer K)[]
      ? ValueOf<K>[]
      : ValueOf<TypeOf<F>>
  : TypeOf<F> extends readonly (infer K)[]
    ? ValueOf<K>[]
    : ValueOf<TypeOf<F>>

/** Numbers, truth values, lists and nested records always have a value; a text or an unconverted field can be absent. */
type Always<F> = F extends { default: unknown }
  ? true
  : F extends { json: true }
    ? false
    : TypeOf<F> extends readonly unknown[] | NumberConstructor | BooleanConstructor | AnySchema
      ? true
      : TypeOf<F> extends StringConstructor | Carries<unknown>
        ? false
        : true

type ConfigOf<S> = S extends { readonly __isSchema: true; readonly config: infer C } ? C : S

type RecordOfConfig<C> = {
  -readonly [F in keyof C as F extends 'id' ? F : Always<C[F]> extends true ? F : never]: FieldValue<C[F]>
} & {
  -readonly [F in keyof C as F extends 'id' ? never : Always<C[F]> extends true ? never : F]?: FieldValue<C[F]>
}

/** The record that a schema (or its configuration) makes: `type Lesson = RecordOf<typeof LessonSchema>`. */
export type RecordOf<S> = { [F in keyof RecordOfConfig<ConfigOf<S>>]: RecordOfConfig<ConfigOf<S>>[F] }

type Merged<C, More> = More extends readonly [infer Next, ...infer Rest]
  ? Merged<
      {
        readonly [F in keyof C | keyof ConfigOf<Next>]: F extends keyof ConfigOf<Next>
          ? ConfigOf<Next>[F]
          : F extends keyof C
            ? C[F]
            : never
      },
      Rest
    >
  : C

export interface Schema<C = Config> {
  /** The record of exactly the declared fields; with `keepExtra`, the other members of the source too. */
  (source: unknown, keepExtra: true): RecordOf<C> & AnyObject
  (source?: unknown, keepExtra?: boolean): RecordOf<C>
  readonly __isSchema: true
  readonly schemaName?: string
  readonly config: C
  /** This schema's fields followed by those of each argument; give the result to `build`. */
  extend<const More extends readonly (Config | AnySchema)[]>(...more: More): Merged<C, More>
  /** The record as it is sent: under the fields' own names and without empty values. */
  optimize(source?: unknown, keepExtra?: boolean): Partial<RecordOf<C>>
}

/** Declares a record: its fields, and optionally the name under which it is known. */
export function build<const C extends Config>(config: C, schemaName?: string): Schema<C> {
  const read = (source?: unknown, keepExtra = false) => readRecord(compiledOf(config), toSource(source), keepExtra)
  return Object.assign(read, {
    __isSchema: true as const,
    schemaName,
    config,
    extend: (...more: readonly (Config | AnySchema)[]) =>
      Object.assign({}, config, ...more.map((one) => (isSchema(one) ? one.config : one))),
    optimize: (source?: unknown, keepExtra = false) => wireRecord(compiledOf(config), toSource(source), keepExtra),
  }) as unknown as Schema<C>
}

export const IdSchema = build({ id: String })

export const Schema = { build, IdSchema }
export default Schema

interface CompiledField {
  name: string
  wireName: string
  kind: Converter
  list: boolean
  json: boolean
  fallback: unknown
  operation?: Operation
}

interface Converter {
  read(value: unknown, keepExtra: boolean): unknown
  /** As it is sent; the same as `read` for all but nested records. */
  wire(value: unknown, keepExtra: boolean): unknown
  isEmpty(value: unknown): boolean
}

const TEXT: Converter = { read: toText, wire: toText, isEmpty: isEmptyText }
const NUMBER: Converter = { read: toNumber, wire: toNumber, isEmpty: (value) => !Number.isFinite(value) }
const BOOLEAN: Converter = {
  read: toBoolean,
  wire: toBoolean,
  isEmpty: (value) => value === '' || value === undefined || value === null,
}
const GENERAL: Converter = { read: (value) => value, wire: (value) => value, isEmpty: isEmptyGeneral }

interface Compiled {
  fields: CompiledField[]
  /** Copied for each record: an object made whole is much faster than one that grows field by field. */
  blank: AnyObject
}

const compiled = new WeakMap<object, Compiled>()

/** Compiled at the first use, so that a record can hold records of its own kind. */
function compiledOf(config: object): Compiled {
  let known = compiled.get(config)
  if (!known) {
    const fields = Object.entries(config).map(([name, field]) => compile(name, field))
    known = { fields, blank: Object.fromEntries(fields.map(({ name, operation }) => [name, operation])) }
    compiled.set(config, known)
  }
  return known
}

function compile(name: string, field: Field): CompiledField {
  const options: FieldOptions = typeof field === 'function' || isList(field) ? { type: field } : field
  const list = isList(options.type)
  const kind = isList(options.type) ? options.type[0] : options.type
  const operation = !list && isOperation(kind) ? kind : undefined
  return {
    name,
    wireName: options.map ?? name,
    kind: converterOf(kind),
    list,
    json: options.json === true,
    fallback: options.default,
    operation,
  }
}

function converterOf(kind: Kind | undefined): Converter {
  if (kind === undefined || kind === String) return TEXT
  if (kind === Number) return NUMBER
  if (kind === Boolean) return BOOLEAN
  if (!isSchema(kind)) return GENERAL
  return {
    read: kind as Converter['read'],
    wire: kind.optimize,
    isEmpty: (value) => isEmptyRecord(kind, value),
  }
}

function readRecord({ fields, blank }: Compiled, source: AnyObject, keepExtra: boolean): AnyObject {
  const record = { ...blank }
  for (const field of fields) {
    if (field.operation) continue
    const { name, kind } = field
    if (field.list) {
      const incoming = source[field.wireName]
      if (field.json) record[name] = incoming ? parseJson(incoming) : []
      else record[name] = readList(kind, incoming, keepExtra)
    } else {
      const incoming = incomingValue(field, source)
      record[name] = field.json ? parseJson(incoming) : kind.read(incoming, keepExtra)
    }
  }
  if (keepExtra) copyExtra(record, source, () => true)
  return record
}

function readList(kind: Converter, incoming: unknown, keepExtra: boolean): unknown[] {
  const values: unknown[] = []
  for (const one of toList(incoming)) values.push(kind.read(one ?? undefined, keepExtra))
  return values
}

function wireRecord({ fields }: Compiled, source: AnyObject, keepExtra: boolean): AnyObject {
  const record: AnyObject = {}
  for (const field of fields) {
    if (field.operation) continue
    const incoming = field.list ? (source[field.wireName] ?? undefined) : incomingValue(field, source)
    const value = field.json ? parseJson(incoming) : wireValue(field, incoming, keepExtra)
    if (value !== undefined) record[field.name] = value
  }
  if (keepExtra) copyExtra(record, source, (value) => !isEmptyText(value))
  return record
}

/** Nothing when the field is empty and therefore not sent. */
function wireValue({ kind, list }: CompiledField, incoming: unknown, keepExtra: boolean): unknown {
  if (!list) {
    const value = kind.wire(incoming, keepExtra)
    return isEmpty(kind, value) ? undefined : value
  }
  const values = toList(incoming).map((one) => {
    const value = kind.wire(one ?? undefined, keepExtra)
    return isEmpty(kind, value) ? one : value
  })
  return values.length > 0 ? values : undefined
}

function incomingValue({ name, wireName, fallback }: CompiledField, source: AnyObject): unknown {
  let value = source[wireName]
  if (!value && wireName !== name) {
    // 0 and false under the wire name are values; only an empty text gives way to the default.
    const own = source[name]
    value = own ?? (value === 0 || value === false ? value : undefined)
  }
  if (value !== undefined && value !== null) return value
  // Each record gets a copy, or a change to one would show in all.
  return typeof fallback === 'object' && fallback !== null ? structuredClone(fallback) : (fallback ?? undefined)
}

function copyExtra(record: AnyObject, source: AnyObject, isWanted: (value: unknown) => boolean): void {
  for (const name of Object.keys(source)) {
    if (name === '__proto__' || (record[name] ?? undefined) !== undefined) continue
    if (isWanted(source[name])) record[name] = source[name]
  }
}

function toSource(source: unknown): AnyObject {
  let object = source
  if (isObject(object) && typeof object.toJSON === 'function') object = object.toJSON()
  if (typeof object === 'string') object = parseJson(object)
  return isObject(object) ? object : {}
}

function parseJson(value: unknown): unknown {
  return typeof value === 'string' ? readJsonText(value) || value : value
}

function toList(value: unknown): readonly unknown[] {
  if (!value) return []
  return isList(value) ? value : [value]
}

function toText(value: unknown): unknown {
  return typeof value === 'string' || !value ? value : JSON.stringify(value)
}

function toNumber(value: unknown): number {
  const number = Number(value)
  if (Number.isFinite(number) || value === undefined) return number
  const text = String(value)
  return text.includes('px') ? Number(text.replace('px', '')) : number
}

function toBoolean(value: unknown): boolean | '' {
  if (value === true || value === 'true') return true
  return value === false || value === 'false' ? false : ''
}

function isEmpty(kind: Converter, value: unknown): boolean {
  return isList(value) ? value.length === 0 : kind.isEmpty(value)
}

function isEmptyText(value: unknown): boolean {
  if (typeof value === 'string') return false
  if (typeof value !== 'object' || value === null) return true
  return isList(value) ? value.length === 0 : Object.keys(value).length === 0
}

function isEmptyGeneral(value: unknown): boolean {
  if (typeof value === 'object' && value !== null && !(value instanceof Date)) return isEmptyText(value)
  return value === undefined || value === null || typeof value === 'function'
}

function isEmptyRecord(schema: AnySchema, value: unknown): boolean {
  const record = toSource(value)
  return compiledOf(schema.config).fields.every(({ name, kind, operation }) => operation || isEmpty(kind, record[name]))
}

function isSchema(value: unknown): value is AnySchema {
  return typeof value === 'function' && '__isSchema' in value
}

function isOperation(kind: unknown): kind is Operation {
  const known: unknown[] = [String, Number, Boolean, Object, Array, Date]
  return typeof kind === 'function' && !isSchema(kind) && !known.includes(kind)
}

function isObject(value: unknown): value is AnyObject {
  return typeof value === 'object' && value !== null
}

function isList(value: unknown): value is readonly unknown[] {
  return Array.isArray(value)
}
