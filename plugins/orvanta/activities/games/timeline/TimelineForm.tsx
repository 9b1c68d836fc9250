/*
 * Sets up the builder form for timelines with a choice of three modes. The chosen mode reaches
 * getConfig, which returns the columns and widths to match.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetColumn, DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

const { MODE, TEXT } = ACTIVITY_CONSTANTS.GAMES.TIMELINE

export default function TimelineForm(form: FormProps) {
  const { modeTitle, modeYear, modeDate, modeLabel } = lang.activity.builder.templates.timeline
  const data = [
    { text: modeYear, value: MODE.YEAR },
    { text: modeDate, value: MODE.DATE },
    { text: modeLabel, value: MODE.LABEL },
  ]
  return <TemplateForm {...form} getConfig={getConfig} modes={{ title: modeTitle, name: 'timelineMode', data }} />
}

function getConfig(mode?: string): DatasetConfig {
  const texts = lang.activity.builder.templates.timeline
  const characterLimit = TEXT.CHARACTER_LIMIT.MAX
  // Outside label mode an empty label is replaced by the name of the time when the points are
  // placed, so the field is marked as optional.
  const placeholder = mode === MODE.LABEL ? undefined : texts.optionalPlaceholder
  // The order is part of the stored format: the game and the check read the item at 0, the label
  // at 2 and the time at 3.
  const columns: DatasetColumn[] = [
    { title: texts.itemColHeader, type: 'textAndImage', characterLimit },
    { type: 'relationship' },
    { title: texts.labelColHeader, type: 'text', characterLimit, placeholder },
  ]
  if (mode === MODE.LABEL) return { columns, widths: ['44%', '10%', '50%'] }
  // No mode counts as years, just as in timelineModeOf.
  const time: DatasetColumn =
    mode === MODE.DATE ? { title: texts.dateColHeader, type: 'date' } : { title: texts.yearColHeader, type: 'year' }
  return { columns: [...columns, time], widths: ['33.3%', '10%', '33.3%', '18%'] }
}
