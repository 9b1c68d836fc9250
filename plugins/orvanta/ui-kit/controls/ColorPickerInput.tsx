import { lang } from '#foundation/locale/lang.ts'
import { ColorPalette, PALETTE_COLORS } from './ColorPalette.tsx'

/** One more grey takes the place of "transparent", so that the rows stay whole. */
const OPAQUE = ['#000000', '#242424', ...PALETTE_COLORS.slice(2)]

export interface ColorPickerInputProps {
  /** "#" and six hexadecimal digits. */
  color?: string
  onColorChange?: (event: { value: string }) => unknown
}

/** Any opaque colour: one of the palette, or one from the browser's own picker. A choice counts at once. */
export function ColorPickerInput({ color = '#ffffff', onColorChange }: ColorPickerInputProps) {
  const report = (value: string) => onColorChange?.({ value: value.toLowerCase() })
  return (
    <div className="colorpicker">
      <ColorPalette colors={OPAQUE} selectedColor={color} onColorDidClick={report} />
      <label>
        <input type="color" value={color} onChange={({ target }) => report(target.value)} />
        {lang.core.colorPicker.other}
      </label>
    </div>
  )
}
