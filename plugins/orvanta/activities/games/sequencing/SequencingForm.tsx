/*
 * Renders the shared template form with a single column that takes text or a picture. The form
 * gets getConfig itself, so the column title and text limit are looked up when it calls that.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

export default function SequencingForm(form: FormProps) {
  return <TemplateForm {...form} getConfig={getConfig} />
}

function getConfig(): DatasetConfig {
  const texts = lang.activity.builder.templates.sequencing
  const characterLimit = ACTIVITY_CONSTANTS.GAMES.SEQUENCING.TEXT.CHARACTER_LIMIT.MAX
  return { columns: [{ title: texts.itemColHeader, type: 'textAndImage', characterLimit }] }
}
