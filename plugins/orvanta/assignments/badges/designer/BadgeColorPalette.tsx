/*
 * Shows a fixed set of colour pairs as buttons and reports the pair that is clicked. It keeps no
 * choice of its own: the pressed button follows `lightColor`, so the caller has to pass the new
 * colour back.
 */
import { Component, type CSSProperties, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'

export type ColorPair = readonly [light: string, dark: string]

/**
 * The light colour is both the React key and the mark of the chosen pair, so no two pairs may
 * share one. A stored colour that is not listed leaves all buttons unpressed.
 */
const PAIRS: readonly ColorPair[] = [
  ['#ED5565', '#DA4453'],
  ['#FC6E51', '#E9573F'],
  ['#FFCE54', '#F6BB42'],
  ['#A0D468', '#8CC152'],
  ['#48CFAD', '#37BC9B'],
  ['#4FC1E9', '#3BAFDA'],
  ['#5D9CEC', '#4A89DC'],
  ['#AC92EC', '#967ADC'],
  ['#EC87C0', '#D770AD'],
  ['#CCD1D9', '#AAB2BD'],
  ['#656D78', '#434A54'],
]

interface BadgeColorPaletteProps {
  /** That of the chosen pair. */
  lightColor?: string
  onPaletteSelect?: (palette: BadgeColorPalette, pair: ColorPair) => unknown
}

/** The colours that a badge can have: one fills it, the other outlines it. */
export class BadgeColorPalette extends Component<BadgeColorPaletteProps> {
  static getColorPalette(): readonly ColorPair[] {
    return PAIRS
  }

  override render(): ReactNode {
    return (
      <div className="color-palette-ctr ov-badge-palette">
        {PAIRS.map((pair, index) => (
          <button
            key={pair[0]}
            type="button"
            title={stringFormat(lang.badge.builder.designer.colorLabel, index + 1)}
            aria-pressed={pair[0] === this.props.lightColor}
            style={{ '--light': pair[0], '--dark': pair[1] } as CSSProperties}
            onClick={() => this.props.onPaletteSelect?.(this, pair)}
          />
        ))}
      </div>
    )
  }
}
