import type { Mark } from 'prosemirror-model'
import type { EditorState } from 'prosemirror-state'
import { DefaultEditorStyle } from './DefaultEditorStyle.ts'
import { schema } from './schema.ts'
import { isCustomStyle, splitStyle } from './styleNames.ts'

/** The names of the styles at the caret or at the selection's start, such as "BOLD" and "font-size_24px". */
export function currentStyles(state: EditorState): Set<string> {
  const names = currentMarks(state)
    .filter((mark) => mark.type !== schema.marks.link)
    .map(({ type, attrs }) => (isCustomStyle(type.name) ? `${type.name}_${attrs.value}` : type.name))
  const { $from } = state.selection
  const isInList = $from.depth > 1 && $from.node(-1).type === schema.nodes.listItem
  return new Set(isInList ? [...names, 'LIST_ITEM'] : names)
}

export function currentMarks({ selection, storedMarks, doc }: EditorState): readonly Mark[] {
  if (selection.empty) return storedMarks ?? selection.$from.marks()
  let first: readonly Mark[] | undefined
  doc.nodesBetween(selection.from, selection.to, (node) => {
    if (node.isInline) first ??= node.marks
    return !first
  })
  return first ?? []
}

/** The name in the set that gives a value to the custom property. */
export function retrieveCustomStyle(styles: Iterable<string>, property: string): string | undefined {
  return isCustomStyle(property) ? [...styles].find((name) => splitStyle(name)[0] === property) : undefined
}

/** For a custom property any value counts. */
export function hasInlineStyle(styles: Iterable<string>, name: string): boolean {
  return [...styles].includes(name) || retrieveCustomStyle(styles, splitStyle(name)[0]) !== undefined
}

/**
 * Switches a style on or off: over the selection, or for what is typed next. The choice becomes the default of new
 * lesson text unless `keepDefaults` is set; with `forceApply` a style that is there stays.
 */
export function toggleInlineStyle(state: EditorState, name: string, keepDefaults = false, forceApply = false) {
  const isPresent = currentStyles(state).has(name)
  if (!keepDefaults) remember(name, isPresent)
  const [property, value] = splitStyle(name)
  const isOn = !isPresent || (forceApply && !state.selection.empty)
  return setInlineStyle(state, property, isOn && (isCustomStyle(property) ? (value ?? false) : true))
}

/** Gives a custom property its value or switches a plain style on; `false` takes the style away. */
export function setInlineStyle(state: EditorState, property: string, value: string | boolean): EditorState {
  const type = schema.marks[property]
  if (!type) return state
  const { tr, selection } = state
  const mark = value ? type.create({ value }) : undefined
  if (selection.empty) return state.apply(mark ? tr.addStoredMark(mark) : tr.removeStoredMark(type))
  for (const { $from, $to } of selection.ranges) {
    if (mark) tr.addMark($from.pos, $to.pos, mark)
    else tr.removeMark($from.pos, $to.pos, type)
  }
  return state.apply(tr)
}

/** Adds each default that the current style says nothing about. */
export function applyDefaultTextStyle(state: EditorState): EditorState {
  const styles = currentStyles(state)
  return Object.entries(DefaultEditorStyle)
    .filter(([name, value]) => value && !hasInlineStyle(styles, name))
    .reduce((next, [name, value]) => setInlineStyle(next, name, isCustomStyle(name) ? String(value) : true), state)
}

/** The family is left out: its tool sets that default itself. */
function remember(name: string, wasPresent: boolean): void {
  const [property, value] = splitStyle(name)
  if (property === 'font-family' || !(property in DefaultEditorStyle)) return
  if (!isCustomStyle(property)) DefaultEditorStyle[property] = !wasPresent
  else if (!wasPresent && value) DefaultEditorStyle[property] = value
}
