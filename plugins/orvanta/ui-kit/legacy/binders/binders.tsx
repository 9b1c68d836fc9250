import '../../styles/card-fonts.css'
import '../../rich-text/math/typesetter.ts'
import clsx from 'clsx'
import type { CSSProperties, FocusEvent, MouseEvent, SyntheticEvent } from 'react'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { type AvatarUser, InitialsAvatar } from '../../elements/avatars/InitialsAvatar.tsx'
import { type RichTextMarkup, richTextRef } from '../../rich-text/html-editor/richTextBinding.ts'
import { holderOf, ObservableRecord } from '../core/ObservableRecord.ts'
import { toElementStyles } from './toElementStyles.ts'

export type Properties = Record<string, unknown>

/** Turns what a record holds at a path into properties of an element. `own` are the properties that it has anyway. */
export type Binder<Markup> = (model: ObservableRecord, markup: Markup, own: Properties) => Properties

type Paths = Record<string, string>

/** What a template can bind, by the name of the binding. */
export const binders = {
  /** Keeps the element in the field, from before `afterRender` until it leaves the page. */
  element: (model, path: string) => ({ ref: elementRef(model, path) }),

  text: (model, path: string) => ({ children: String(model.get(path) ?? '') }),

  html: (model, path: string) => ({
    className: 'ov-rich-text',
    dangerouslySetInnerHTML: { __html: HtmlSanitizer.sanitize(String(model.get(path) ?? '')) },
  }),

  /** Makes an empty element an HTML editor: `{ editor: 'notes', value: 'note.text', disabled: 'isLocked' }`. */
  richTextBinding: (model, markup: RichTextMarkup) => ({
    ref: kept(elementRefs, model, JSON.stringify(markup), () => richTextRef(model, markup)),
  }),

  /** For fields and the kit's controls: shows the value and writes what is chosen or typed. */
  value: (model, path: string) => ({
    value: model.get(path) ?? '',
    onChange: (change: unknown) => model.set(path, targetOf(change)?.value ?? change),
  }),

  checked: (model, path: string) => ({
    checked: Boolean(model.get(path)),
    onChange: (change: unknown) => model.set(path, targetOf(change)?.checked ?? change),
  }),

  /** The entries that a choice offers: copied, so that an entry that is added later is seen too. */
  source: (model, path: string) => ({ data: [...(model.get<unknown[] | undefined>(path) ?? [])] }),

  visible: (model, path: string) => (model.get(path) ? {} : HIDDEN),
  invisible: (model, path: string) => (model.get(path) ? HIDDEN : {}),
  enabled: (model, path: string) => ({ disabled: !model.get(path) }),
  disabled: (model, path: string) => ({ disabled: Boolean(model.get(path)) }),

  click: (model, method: string) => ({
    onClick: (event: MouseEvent) => callMethod(model, method, event),
  }),

  /** Methods by the element's event property, such as `{ onKeyDown: 'handleKey' }`. */
  events: (model, methods: Paths) =>
    mapValues(methods, (method) => (event: SyntheticEvent) => callMethod(model, method, event)),

  /** Paths by attribute. "readonly", "checked" and "disabled" go when their value does; others keep their last one. */
  attr: (model, paths: Paths) =>
    Object.fromEntries(
      Object.entries(paths).flatMap(([attribute, path]) => {
        const name = attribute.trim().toLowerCase()
        const value = model.get(path)
        const flag = FLAGS[name]
        if (flag) return String(value || false).toLowerCase() === 'false' ? [] : [[flag, true]]
        const shown = lastValue(model, `${attribute}: ${path}`, value)
        return shown ? [[attribute, shown]] : []
      }),
    ),

  /** Paths of flags by class. */
  class: (model, paths: Paths) => ({ className: clsx(mapValues(paths, (path) => Boolean(model.get(path)))) }),

  /** One class or the other, named by the element's `data-enabled-class` and `data-disabled-class`. */
  cssToggle: (model, path: string, own) => ({
    className: String((model.get(path) ? own['data-enabled-class'] : own['data-disabled-class']) ?? ''),
  }),

  /** A time in the format that the element names in `data-date-format`. */
  dateFormat: (model, path: string, own) => {
    const time = model.get<number | undefined>(path)
    return {
      className: DateFormatter.isInThePast(time) ? 'js-due-date-passed' : '',
      children: DateFormatter.format(time, own['data-date-format'] as never, findTexts(model)) || '',
    }
  },

  /** While the control's input has the focus, the hints of that class in its form row are active. */
  hint: (_model, hintClass: string) => ({
    onFocus: (event: FocusEvent) => toggleHints(event, hintClass, true),
    onBlur: (event: FocusEvent) => toggleHints(event, hintClass, false),
  }),

  /** A user's picture in the size that the element names in `data-avatar-size`. */
  avatar: (model, path: string, own) => {
    const user = model.get<ObservableRecord | AvatarUser | undefined>(path)
    const plain = user instanceof ObservableRecord ? user.toJSON() : user
    return { children: <InitialsAvatar user={plain ?? {}} size={own['data-avatar-size'] as string | undefined} /> }
  },

  styles: (model, path: string) => ({ style: toElementStyles(model.get(path)) }),
} satisfies Record<string, Binder<never>>

export type Bindings = { [Name in keyof typeof binders]?: Parameters<(typeof binders)[Name]>[1] }

const HIDDEN = { style: { display: 'none' } }

const FLAGS: Record<string, string> = { readonly: 'readOnly', checked: 'defaultChecked', disabled: 'disabled' }

function mapValues<Value>(record: Paths, change: (value: string) => Value): Record<string, Value> {
  return Object.fromEntries(Object.entries(record).map(([name, value]) => [name, change(value)]))
}

/** The kit's controls report the value itself, fields of a page report an event. */
function targetOf(change: unknown): HTMLInputElement | undefined {
  const isEvent = typeof change === 'object' && change !== null && 'nativeEvent' in change
  return isEvent ? ((change as SyntheticEvent).target as HTMLInputElement) : undefined
}

/** The method of the record, or of the nearest that holds it: rows reach their list's methods. */
function callMethod(model: ObservableRecord, path: string, event: SyntheticEvent): unknown {
  for (let owner: ObservableRecord | undefined = model; owner; owner = holderOf(owner)) {
    const method = owner.get(path)
    const holder = path.includes('.') ? owner.get(path.slice(0, path.lastIndexOf('.'))) : owner
    if (typeof method === 'function') return method.call(holder, event, model)
  }
  throw new Error(`There is no method "${path}" to call`)
}

function findTexts(model: ObservableRecord): unknown {
  for (let owner: ObservableRecord | undefined = model; owner; owner = holderOf(owner)) {
    const texts = owner.get('lang')
    if (texts) return texts
  }
  return undefined
}

type ElementRef = (element: Element | null) => void

const elementRefs = new WeakMap<ObservableRecord, Map<string, ElementRef>>()

/** The same function on each drawing, or React would take the element away and give it back each time. */
function elementRef(model: ObservableRecord, path: string): ElementRef {
  return kept(elementRefs, model, path, () => (element) => model.set(path, element ?? undefined))
}

const lastValues = new WeakMap<ObservableRecord, Map<string, { value: unknown }>>()

function lastValue(model: ObservableRecord, name: string, value: unknown): unknown {
  const last = kept(lastValues, model, name, () => ({ value }))
  if (value) last.value = value
  return last.value
}

function kept<Value>(
  values: WeakMap<ObservableRecord, Map<string, Value>>,
  model: ObservableRecord,
  name: string,
  make: () => Value,
): Value {
  const own = values.get(model) ?? new Map<string, Value>()
  values.set(model, own)
  if (!own.has(name)) own.set(name, make())
  return own.get(name)!
}

function toggleHints({ currentTarget, target }: FocusEvent, hintClass: string, isActive: boolean): void {
  if (!target.matches('input')) return
  const hints = currentTarget.closest('.form-row')?.getElementsByClassName(hintClass) ?? []
  for (const hint of [...hints]) hint.classList.toggle('active', isActive)
}

/**
 * Binds an element of a template: `<li {...bind(item, { text: 'name', class: { active: 'isOpen' } })} />`.
 * The last argument holds the properties that the element has besides.
 */
export function bind(model: ObservableRecord, bindings: Bindings, own: Properties = {}): Properties {
  const bound = Object.entries(bindings).map(([name, markup]) =>
    // Each markup was checked against its binder when the template was compiled.
    (binders[name as keyof Bindings] as Binder<unknown>)(model, markup, own),
  )
  return bound.reduce(merge, own)
}

function merge(first: Properties, second: Properties): Properties {
  const merged = { ...first, ...second }
  for (const [name, value] of Object.entries(second)) {
    const earlier = first[name]
    if (name === 'className') merged.className = clsx(earlier as string, value as string) || undefined
    else if (name === 'style') merged.style = { ...(earlier as CSSProperties), ...(value as CSSProperties) }
    else if (name === 'disabled') merged.disabled = Boolean(earlier || value)
    else if (typeof earlier === 'function' && typeof value === 'function') {
      merged[name] = both(earlier as Callback, value as Callback)
    }
  }
  return merged
}

type Callback = (...args: unknown[]) => void

const pairs = new WeakMap<Callback, WeakMap<Callback, Callback>>()

/** The same function for the same two: two refs on one element must not be renewed at each drawing. */
function both(first: Callback, second: Callback): Callback {
  const seconds = pairs.get(first) ?? new WeakMap<Callback, Callback>()
  const pair =
    seconds.get(second) ??
    ((...args: unknown[]) => {
      first(...args)
      second(...args)
    })
  pairs.set(first, seconds.set(second, pair))
  return pair
}
