/*
 * Lets the teacher choose the layout of a new card from small line drawings. One table pairs each
 * template's name with its two SVG paths, and a press hands that name on.
 */
import { lang } from '#foundation/locale/lang.ts'
import { TEMPLATES } from '#lesson/themes/theme.ts'

/**
 * Three bullet lines, 8 units apart. `points(14, 28, 52)` draws at heights 28, 36 and 44: a stroke
 * of 0.1 at 14, which the round caps turn into a dot, then a gap of 5 and a line of 47.
 */
const points = (left: number, top: number, width: number) =>
  [0, 8, 16].map((down) => `M${left} ${top + down}h.1m5 0h${width - 5}`).join('')

/** Each layout as a heavy title stroke and light strokes for the rest, on a sheet of 80 by 60. */
const SKETCHES = [
  [TEMPLATES.BLANK, '', ''],
  [TEMPLATES.TITLE, 'M18 30h44', ''],
  [TEMPLATES.SUBTITLE, 'M18 25h44', 'M26 37h28'],
  [TEMPLATES.BULLET, 'M18 14h44', points(14, 28, 52)],
  [TEMPLATES.COLUMN, '', points(10, 22, 25) + points(45, 22, 25)],
  [TEMPLATES.COMPARISON, 'M18 14h44', points(10, 28, 25) + points(45, 28, 25)],
] as const

export function CardTemplatePicker({ onTemplateSelected }: { onTemplateSelected: (name: string) => unknown }) {
  return (
    <div className="card-template-container" role="menu">
      {SKETCHES.map(([name, title, rest]) => (
        <button
          key={name}
          type="button"
          role="menuitem"
          className="template-item"
          onClick={() => onTemplateSelected(name)}
        >
          <svg viewBox="0 0 80 60" fill="none" stroke="currentColor" strokeLinecap="round" aria-hidden="true">
            <path d={title} strokeWidth={6} />
            <path d={rest} strokeWidth={2.5} opacity={0.55} />
          </svg>
          {lang.lessonBuilder.layouts[name]}
        </button>
      ))}
    </div>
  )
}
