/*
 * Builds the form for card pairs, with a choice between two modes. Related pairs need a column for
 * each of their cards; identical ones need a single column, as the game copies the first card for
 * the second.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetConfig } from '../../builder/forms/DatasetConfig.ts'
import { type FormProps, TemplateForm } from '../../builder/forms/TemplateForm.tsx'

const { MODE, TEXT } = ACTIVITY_CONSTANTS.GAMES.PELMANISM

export default function PelmanismForm(form: FormProps) {
  const { modeTitle, modeIdentical, modeRelated } = lang.activity.builder.templates.pelmanism
  const data = [
    { text: modeIdentical, value: MODE.CLONE },
    { text: modeRelated, value: MODE.DIFFERENT },
  ]
  return <TemplateForm {...form} getConfig={getConfig} modes={{ title: modeTitle, name: 'pelmanismMode', data }} />
}

function getConfig(mode?: string): DatasetConfig {
  const { itemColHeader, matchingItemColHeader } = lang.activity.builder.templates.pelmanism
  // Without a mode there is one column, which agrees with the game and the check: they too compare
  // with MODE.DIFFERENT alone.
  const titles = mode === MODE.DIFFERENT ? [itemColHeader, matchingItemColHeader] : [itemColHeader]
  return { columns: titles.map((title) => ({ title, type: 'textAndImage', characterLimit: TEXT.CHARACTER_LIMIT.MAX })) }
}
