/*
 * Sets up the general template form for a table of categories: a label, a relationship and an item
 * that may be a picture, with one character limit for both texts.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

export default function CategorizeForm(form: FormProps) {
  return <TemplateForm {...form} getConfig={getConfig} />
}

/**
 * Reads `lang` at the call, so strings that are filled in after the import still count.
 */
function getConfig(): DatasetConfig {
  const texts = lang.activity.builder.templates.categorize
  const characterLimit = ACTIVITY_CONSTANTS.GAMES.CATEGORIZE.TEXT.CHARACTER_LIMIT.MAX
  return {
    columns: [
      { title: texts.categoryLabel, type: 'text', characterLimit },
      { type: 'relationship' },
      { title: texts.categoryItems, type: 'textAndImage', characterLimit },
    ],
  }
}
