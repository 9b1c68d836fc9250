/*
 * Draws a button for each theme and reports the clicked one to the parent, which holds the choice.
 * When it is first shown, it also checks the given value and reports BLUE through the same
 * `onChange` if the value isn't in the list. So `onChange` can be called without a click.
 */
import clsx from 'clsx'
import { useEffect, useEffectEvent } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { THEME_COLORS, type ThemeName } from '../../assets/THEME_COLORS.ts'

/**
 * Sets the order of the buttons, and is the list that `value` is checked against.
 */
const THEMES: ThemeName[] = ['BLUE', 'GREEN', 'PURPLE', 'ORANGE', 'RED']

export interface ThemeFieldProps {
  value: string
  onChange: (theme: ThemeName) => void
}

/** The five colours. A theme that is none of them gives way to the first. */
export function ThemeField({ value, onChange }: ThemeFieldProps) {
  const { title, names } = lang.activity.builder.templates.theme
  const settle = useEffectEvent(() => {
    if (!THEMES.some((theme) => theme === value)) onChange('BLUE')
  })
  // Runs once, after the first drawing, because a parent's state can't be changed while this is
  // drawn.
  useEffect(() => settle(), [])
  return (
    <fieldset className="theme-field ov-mode-field">
      <legend className="field-title">{title}</legend>
      <div className="theme-items">
        {THEMES.map((theme) => (
          <button
            key={theme}
            type="button"
            className={clsx('theme-item', theme === value && 'selected')}
            style={{ backgroundColor: THEME_COLORS[theme].swatch }}
            aria-label={names[theme]}
            aria-pressed={theme === value}
            title={names[theme]}
            onClick={() => onChange(theme)}
          >
            {theme === value && <span className="theme-icon p-icon-check" />}
          </button>
        ))}
      </div>
    </fieldset>
  )
}
