/*
 * Edits and prints a scale question. A dropdown of presets fills in the options, which can then be
 * changed one by one in the list below; no score is shown in the header.
 */
import { SCALE_ANSWER_OPTIONS } from '#assessment/model/Constants.ts'
import { nameOfCode } from '#assessment/views/nameOfCode.ts'
import { lang } from '#foundation/locale/lang.ts'
import { createABQuestionHeader } from '../../registry/builder/createABQuestionHeader.tsx'
import { OVABQuestionHeaderAnswerOpType } from '../../registry/builder/headerItems.tsx'
import { OptionList } from '../../registry/builder/OptionList.tsx'
import type { BuilderProps, ReadOnlyProps } from '../../registry/parts.ts'
import { ReadOnlyOptions } from '../../registry/read-only/ReadOnlyOptions.tsx'
import { presetOf, withPreset } from '../../rules/likertPresets.ts'
import { optionsOf } from '../../rules/options.ts'

export * from '../../registry/builder/usualParts.tsx'

export const BuilderHeader = createABQuestionHeader(undefined, { showScore: false })

/**
 * The choices are the same for each question, so they are listed once and only named during
 * rendering, when the language texts are read.
 */
const PRESETS = Object.values(SCALE_ANSWER_OPTIONS)

export function BuilderBody(props: BuilderProps) {
  // The chosen preset isn't stored in state here: presetOf works it out from the question, so the
  // dropdown follows edits to the options as far as that rule sees them.
  const { questionData, showFeedback, onChange } = props
  return (
    <>
      <OVABQuestionHeaderAnswerOpType
        data={PRESETS.map((preset) => ({ id: preset.id, name: nameOfCode(preset) }))}
        value={presetOf(questionData)}
        disabled={questionData.isProtected}
        onChange={(id) => onChange(withPreset(questionData, id))}
      />
      <OptionList
        of={props}
        least={3}
        isMovable
        greysGivenTexts
        showFeedback={showFeedback}
        addText={lang.assessmentQuestionScale.addOption}
      />
    </>
  )
}

/**
 * Takes the options straight from the question and passes neither labels nor the caller's flags,
 * so the steps print without letters or keys of their own.
 */
export function ReadOnlyBody({ questionData }: ReadOnlyProps) {
  return <ReadOnlyOptions options={optionsOf(questionData)} />
}
