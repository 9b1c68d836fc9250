/*
 * Wraps the shared palette for the lesson tools and passes the remaining props on.
 * `disableTransparent` is on unless the caller says otherwise, and it goes both to the palette and
 * into the `mod-opaque` class.
 */
import { ColorPalette } from '#ui-kit/controls/ColorPalette.tsx'
import '../bar.css'

export interface LessonToolsColorPaletteProps {
  disabled?: boolean
  selectedColor?: string
  /** The place of the transparent swatch stays empty. */
  disableTransparent?: boolean
  onColorPick: (color: string) => unknown
}

export function LessonToolsColorPalette({
  disableTransparent = true,
  onColorPick,
  ...palette
}: LessonToolsColorPaletteProps) {
  return (
    <div className={`ov-lesson-tools-color-palette${disableTransparent ? ' mod-opaque' : ''}`}>
      <ColorPalette {...palette} disableTransparent={disableTransparent} onColorDidClick={onColorPick} />
    </div>
  )
}
