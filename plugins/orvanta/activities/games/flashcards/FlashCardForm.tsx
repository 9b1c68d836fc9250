/*
 * Gives the shared template form the two columns of a flashcard row, front before back, which is
 * the order in which the game reads the cells; both take text or an image under one character
 * limit.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

export default function FlashCardForm(form: FormProps) {
  return <TemplateForm {...form} getConfig={getConfig} />
}

function getConfig(): DatasetConfig {
  const { frontColHeader, backColHeader } = lang.activity.builder.templates.flashCards
  const characterLimit = ACTIVITY_CONSTANTS.GAMES.FLASH_CARD.TEXT.CHARACTER_LIMIT.MAX
  return { columns: [frontColHeader, backColHeader].map((title) => ({ title, type: 'textAndImage', characterLimit })) }
}
