import { _isComputingDerivation, createAtom, type IAtom, isObservableArray, transaction } from 'mobx'
import { Observable } from '#foundation/events/Observable.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'

export type Fields = Record<string, unknown>

/** What a handler gets: the details that the event was triggered with, and who triggered it. */
export interface RecordEvent {
  sender: ObservableRecord
  [detail: string]: unknown
}

/** Each handler names the details that it reads. */
export type EventHandler = (event: never) => unknown

interface State {
  /** What screens have read so far, by field; the list of all fields stands under the empty name. */
  atoms: Map<string, IAtom>
  events: Observable
  holder?: { record: ObservableRecord; field: string }
  /** Fields that exist since `init`: a subclass must not initialise them again. */
  initialised?: Set<PropertyKey>
}

const state = Symbol('state')
const ALL_FIELDS = ''

/**
 * A record whose fields are read and written directly. Screens that read a field are drawn again when it changes;
 * `set` tells handlers too. Plain records and lists inside it become observable with it.
 */
export class ObservableRecord {
  declare private readonly [state]: State

  constructor(fields: object = {}) {
    Object.defineProperty(this, state, { value: { atoms: new Map(), events: new Observable() } satisfies State })
    const record = new Proxy(this, TRACKED)
    record.init(fields)
    this[state].initialised = new Set(Object.keys(this))
    // biome-ignore lint/correctness/noConstructorReturn: subclasses and callers only ever see the tracked record
    return record
  }

  /** Runs before the fields of a subclass are initialised: subclasses write `declare field: T` and set it here. */
  init(fields: object): void {
    for (const [field, value] of Object.entries(fields)) setField(this, field, toObservable(value, this, field))
  }

  /** The value at a field or at a dotted path such as "item.title". */
  get<T = unknown>(path: string): T {
    let value: unknown = this
    for (const field of path.split('.')) value = (value as Fields | null | undefined)?.[field]
    return value as T
  }

  /** Fires "set" with the `field` and its `value`, and "change" if the value is another or an object. */
  set(path: string, value: unknown): void {
    const dot = path.lastIndexOf('.')
    const field = path.slice(dot + 1)
    const holder = dot < 0 ? this : this.get<Fields | ObservableRecord | undefined>(path.slice(0, dot))
    if (!holder) throw new Error(`Nothing holds the field "${path}"`)
    const before = (holder as Fields)[field]
    const isRecord = holder instanceof ObservableRecord
    const stored = isRecord ? toObservable(value, holder, field) : value
    ;(holder as Fields)[field] = stored
    this.trigger('set', { field: path, value: stored })
    if (before === stored && Object(stored) !== stored) return
    if (isRecord) reportChange(holder, field)
    else {
      // A plain record can't tell who read its fields, but those who read them came by way of this one.
      report(this, path.slice(0, path.indexOf('.')), false)
      this.trigger('change', { field: path })
    }
  }

  /** The plain copy. */
  toJSON(): Fields {
    const fields = Object.entries(this).filter(([, value]) => typeof value !== 'function')
    return Object.fromEntries(fields.map(([field, value]) => [field, toPlain(value)]))
  }

  bind(event: string, handler: EventHandler): void {
    this[state].events.subscribe(event, handler)
  }

  /** As `bind`, for the first time only. */
  one(event: string, handler: EventHandler): void {
    const handleOnce = (details: never) => {
      this.unbind(event, handleOnce)
      return handler(details)
    }
    this.bind(event, handleOnce)
  }

  unbind(event: string, handler: EventHandler): void {
    this[state].events.unsubscribe(event, handler)
  }

  trigger(event: string, details: object = {}): void {
    this[state].events.publish({ ...details, sender: this } satisfies RecordEvent, event)
  }

  /** Fires an event of another record as this one's own, with the same details. Gives back the function that ends it. */
  bubble(event: string, source: ObservableRecord, ownEvent = event): () => void {
    const handleEvent = (details: RecordEvent) => this.trigger(ownEvent, details)
    source.bind(event, handleEvent)
    return () => source.unbind(event, handleEvent)
  }
}

/** The record that holds this one in a field or a list. */
export function holderOf(record: ObservableRecord): ObservableRecord | undefined {
  return record[state].holder?.record
}

/** For lists that keep records which exist already. */
export function setHolder(record: ObservableRecord, holder: ObservableRecord, field: string): void {
  record[state].holder = { record: holder, field }
}

export function unbindAll(record: ObservableRecord): void {
  record[state].events.observers.clear()
}

const TRACKED: ProxyHandler<ObservableRecord> = {
  get(target, key, receiver) {
    const value = Reflect.get(target, key, receiver)
    const isMethod = typeof value === 'function' && !Object.hasOwn(target, key)
    if (typeof key === 'string' && !isMethod) observe(target, key)
    return value
  },
  set(target, key, value, receiver) {
    if (findSetter(target, key)) return Reflect.set(target, key, value, receiver)
    const isNew = !Object.hasOwn(target, key)
    const isOther = isNew || Reflect.get(target, key) !== value
    // Defined on the record itself, so that it can replace a constant that its class gives by a getter.
    Reflect.defineProperty(target, key, { value, writable: true, enumerable: true, configurable: true })
    if (isOther) report(target, key, isNew)
    return true
  },
  defineProperty(target, key, descriptor) {
    if (import.meta.env?.DEV && target[state].initialised?.has(key)) throw new TypeError(overwrites(target, key))
    const isNew = !Object.hasOwn(target, key)
    const isDefined = Reflect.defineProperty(target, key, descriptor)
    report(target, key, isNew)
    return isDefined
  },
  deleteProperty(target, key) {
    const isDeleted = Reflect.deleteProperty(target, key)
    report(target, key, true)
    return isDeleted
  },
  ownKeys(target) {
    observe(target, ALL_FIELDS)
    return Reflect.ownKeys(target)
  },
}

function observe(target: ObservableRecord, field: string): void {
  if (!_isComputingDerivation()) return
  const { atoms } = target[state]
  let atom = atoms.get(field)
  if (!atom) {
    atom = createAtom(field, undefined, () => atoms.delete(field))
    atoms.set(field, atom)
  }
  atom.reportObserved()
}

function report(target: ObservableRecord, key: PropertyKey, hasOtherFields: boolean): void {
  const { atoms } = target[state]
  if (typeof key === 'string') atoms.get(key)?.reportChanged()
  if (hasOtherFields) atoms.get(ALL_FIELDS)?.reportChanged()
}

const overwrites = (record: object, key: PropertyKey) =>
  `${record.constructor.name}: "${String(key)}" is initialised after "init" has set it. ` +
  `Write "declare ${String(key)}: …" and set its default in "init".`

function findSetter(target: object, key: PropertyKey): unknown {
  for (let owner: object | null = target; owner; owner = Object.getPrototypeOf(owner)) {
    const descriptor = Object.getOwnPropertyDescriptor(owner, key)
    if (descriptor) return descriptor.set
  }
  return undefined
}

function setField(record: ObservableRecord, field: string, value: unknown): void {
  ;(record as unknown as Fields)[field] = value
}

/** Tells the record and all that hold it, each with the path from itself. */
function reportChange(record: ObservableRecord, path: string): void {
  record.trigger('change', { field: path })
  const { holder } = record[state]
  const held = holder?.record.get(holder.field)
  if (!holder || (held !== record && !(Array.isArray(held) && held.includes(record)))) return
  reportChange(holder.record, held === record ? `${holder.field}.${path}` : holder.field)
}

function toObservable(value: unknown, record: ObservableRecord, field: string): unknown {
  if (Array.isArray(value)) {
    if (lists.has(value) || isObservableArray(value)) return value
    return toObservableList(value, (entry) => toObservable(entry, record, field))
  }
  // React's elements look like records.
  if (!isPlainObject(value) || '$$typeof' in value) return value
  const inner = new ObservableRecord(value)
  inner[state].holder = { record, field }
  return inner
}

/** Lists that are observable already. */
const lists = new WeakSet<unknown[]>()

/** Changing many entries at once counts as one change. */
const CHANGING = new Set<PropertyKey>(['push', 'pop', 'shift', 'unshift', 'splice', 'sort', 'reverse', 'fill'])

/** MobX's own lists complain about changes outside its actions, which the older screens don't know. */
function toObservableList(entries: unknown[], adopt: (entry: unknown) => unknown): unknown[] {
  const atom = createAtom('list')
  const list = new Proxy(entries.map(adopt), {
    get(target, key, receiver) {
      atom.reportObserved()
      const member = Reflect.get(target, key, receiver)
      if (!CHANGING.has(key)) return member
      return (...args: unknown[]) => transaction(() => member.apply(receiver, args))
    },
    set(target, key, value) {
      const isSet = Reflect.set(target, key, key === 'length' ? value : adopt(value))
      atom.reportChanged()
      return isSet
    },
  })
  lists.add(list)
  return list
}

function toPlain(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(toPlain)
  return value instanceof ObservableRecord ? value.toJSON() : value
}
