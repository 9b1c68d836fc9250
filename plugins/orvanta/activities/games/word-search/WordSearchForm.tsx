/*
 * Sets up the shared template form with a single text column for the words to be found. Its
 * character limit comes from the word search's own constants, and its title from the language
 * texts.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

export default function WordSearchForm(form: FormProps) {
  return <TemplateForm {...form} getConfig={getConfig} />
}

function getConfig(): DatasetConfig {
  const texts = lang.activity.builder.templates.wordSearch
  const characterLimit = ACTIVITY_CONSTANTS.GAMES.WORD_SEARCH.TEXT.CHARACTER_LIMIT.MAX
  return { columns: [{ title: texts.wordColHeader, type: 'text', characterLimit }] }
}
