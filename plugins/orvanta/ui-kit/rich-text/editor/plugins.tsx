import type { EditorPlugin, EntityViewProps } from '../core/EditorPlugin.ts'
import { FormulaView } from './FormulaView.tsx'

/** Shows formulas, which a click opens unless the editor or the plug-in is read-only. */
export function createMathPlugin({ readOnly = false } = {}): EditorPlugin {
  return { views: { FORMULA: readOnly ? FixedFormula : Formula } }
}

function Formula({ entity, readOnly, ...props }: EntityViewProps) {
  return <FormulaView {...props} math={String(entity.data.formula)} allowClick={!readOnly} />
}

const FixedFormula = (props: EntityViewProps) => <Formula {...props} readOnly />

export const createImagePlugin = createMediaPlugin('IMAGE')
export const createAudioPlugin = createMediaPlugin('AUDIO')

/** Pictures and sounds get a block of their own. With `textOnly` they aren't shown, but stay in the text. */
function createMediaPlugin(type: string) {
  return ({ textOnly = false } = {}): EditorPlugin => ({
    blockEntities: [type],
    views: textOnly ? { [type]: Nothing } : {},
  })
}

const Nothing = () => null
