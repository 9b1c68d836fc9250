/*
 * Renders the shared template form with a fixed dataset configuration: one textAndImage column,
 * titled from the language texts, and the sort option switched on.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

export default function ConveyorBeltForm(form: FormProps) {
  return <TemplateForm {...form} getConfig={getConfig} />
}

function getConfig(): DatasetConfig {
  const title = lang.activity.builder.templates.conveyorBelt.itemsColHeader
  return { columns: [{ title, type: 'textAndImage' }], sort: true }
}
