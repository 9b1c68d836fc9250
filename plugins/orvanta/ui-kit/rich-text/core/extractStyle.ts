import { withUnit } from './css.ts'
import { splitStyle } from './styleNames.ts'

const SCRIPT_SCALE = 0.75

/** The style record of a set of style names, as React takes it. */
export function extractStyle(styles?: Iterable<string> | null): Record<string, string> {
  const names = [...(styles ?? [])]
  const record: Record<string, string> = {}
  for (const [property, value] of names.filter((name) => name !== 'LIST_ITEM').map(splitStyle)) {
    const field = property.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase())
    if (value) record[field] = withUnit(property, value.replaceAll('"', ''))
  }
  if (record.fontSize && (names.includes('SUPERSCRIPT') || names.includes('SUBSCRIPT'))) {
    record.fontSize = `${Math.round(Number.parseInt(record.fontSize, 10) * SCRIPT_SCALE)}px`
  }
  return record
}

/** For drawing a run of text outside an editor as the editor does. */
export const customStyleConfig = () => ({
  customStyleFn: extractStyle,
  customStyleMap: {
    SUPERSCRIPT: { top: '-0.5em', position: 'relative', lineHeight: 0, verticalAlign: 'baseline' },
    SUBSCRIPT: { verticalAlign: 'sub' },
    LIST_ITEM: { lineHeight: 'normal' },
  },
})
