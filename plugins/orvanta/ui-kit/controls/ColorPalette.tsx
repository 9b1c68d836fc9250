import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { Color } from '#foundation/utils/Color.ts'

const TRANSPARENT = 'transparent'

/** Four rows of eight: greys, strong, pale and dark colours. */
// biome-ignore format: one line for each row
export const PALETTE_COLORS = [
  TRANSPARENT, '#000000', '#454545', '#6a6a6a', '#8f8f8f', '#bfbfbf', '#dadada', '#ffffff',
  '#ff0000', '#ff9900', '#ffff32', '#66ff00', '#33ffff', '#1b57f2', '#9900ff', '#FF33FF',
  '#FFB5B5', '#FFD6AC', '#FFFF99', '#C8EBB9', '#C3ECF2', '#AACEFF', '#C8AEFD', '#F7ABE8',
  '#9F0101', '#955B00', '#E6C21A', '#459400', '#01748D', '#012B97', '#4C008D', '#9B018B',
]

export interface ColorPaletteProps {
  colors?: readonly string[]
  selectedColor?: string
  /** Opacity of every swatch, 0 to 1. */
  alpha?: number
  disabled?: boolean
  disableTransparent?: boolean
  toolsPrimary?: ReactNode
  toolsSecondary?: ReactNode
  onColorDidClick?: (color: string) => unknown
}

/** A grid of colours; pressing one leaves the focus, and with it a text selection, where it was. */
export function ColorPalette({
  colors = PALETTE_COLORS,
  selectedColor = '',
  alpha = 1,
  disabled = false,
  disableTransparent = true,
  toolsPrimary,
  toolsSecondary,
  onColorDidClick,
}: ColorPaletteProps) {
  const handleClick = (event: MouseEvent, color: string) => {
    event.preventDefault()
    onColorDidClick?.(color)
  }
  return (
    <div className="ov-color-palette">
      {toolsPrimary}
      <ul className="palette">
        {colors.map((color, index) => {
          const isSelected = isSameColor(color, selectedColor)
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a palette may hold a colour twice
            <li key={index} className={clsx('color-sample', isSelected && 'selected')}>
              <button
                type="button"
                className="button"
                aria-label={color}
                aria-pressed={isSelected}
                disabled={disabled || (disableTransparent && color === TRANSPARENT)}
                style={{ backgroundColor: withAlpha(color, alpha) }}
                onMouseDown={(event) => event.preventDefault()}
                onClick={(event) => handleClick(event, color)}
              />
            </li>
          )
        })}
      </ul>
      {toolsSecondary}
    </div>
  )
}

function withAlpha(text: string, alpha: number): string {
  if (text === TRANSPARENT) return text
  const color = new Color(text)
  color.a = 255 * alpha
  return color.toRGBAColorFunctionString()
}

function isSameColor(one: string, other: string): boolean {
  if (!one || !other || one === TRANSPARENT || other === TRANSPARENT) return one === other
  return readColor(one) === readColor(other)
}

/** The page's own colour may be written in any way; one that can't be read is like no swatch. */
function readColor(text: string): number | string {
  try {
    return new Color(text).valueOf()
  } catch {
    return text
  }
}
