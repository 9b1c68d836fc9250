/*
 * Sets up the shared template form for rows of a clue and a word. The clue may have text and an
 * image and gets the wider column, while the word is text only. Both columns have the same
 * character limit.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

export default function WordJumbleForm(form: FormProps) {
  return <TemplateForm {...form} getConfig={getConfig} />
}

function getConfig(): DatasetConfig {
  const texts = lang.activity.builder.templates.wordJumble
  const characterLimit = ACTIVITY_CONSTANTS.GAMES.WORD_JUMBLE.TEXT.CHARACTER_LIMIT.MAX
  return {
    columns: [
      { title: texts.clueColHeader, type: 'textAndImage', characterLimit },
      { title: texts.wordColHeader, type: 'text', characterLimit },
    ],
    widths: ['65%', '35%'],
  }
}
