/*
 * Supplies the shared template form with two columns, items and their matches, which both take
 * text and images under the same character limit.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

export default function MatchingForm(form: FormProps) {
  return <TemplateForm {...form} getConfig={getConfig} />
}

function getConfig(): DatasetConfig {
  const { itemColHeader, matchColHeader } = lang.activity.builder.templates.matching
  const characterLimit = ACTIVITY_CONSTANTS.GAMES.MATCHING.TEXT.CHARACTER_LIMIT.MAX
  // Items come first, the order in which MatchingGame takes a row apart.
  return { columns: [itemColHeader, matchColHeader].map((title) => ({ title, type: 'textAndImage', characterLimit })) }
}
