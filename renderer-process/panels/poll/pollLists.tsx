/*
 * Draws the steps in which a teacher sets up a poll: the list of poll kinds, then the number of
 * answers or the scale. The lists hold no state: the chosen value comes in through the props and a
 * click only reports a new one, so a mark moves when the owner renders again with that value. A
 * click on a poll kind is reported at once, whereas the two other lists leave the start to a
 * button of their own.
 */
import clsx from 'clsx'
import { i18n } from '#common/shell/i18n.ts'
import {
  ALL_POLL_KINDS,
  OPTION_COUNT,
  POLL_KINDS,
  type PollKind,
  SCALE_KINDS,
  type ScaleKind,
} from '#presenter/polls/service/pollKinds.ts'
import { PanelSection } from '../../components/panel/PanelSection.tsx'
import { ShellButton } from '../../components/ShellButton.tsx'

export function PollTypeList({ onChoose }: { onChoose(kind: PollKind): unknown }) {
  const texts = i18n.components.panels.Poll
  // Looked up by kind. The spread covers kinds whose text has the same key; those with a hyphen
  // need an entry here, as their texts are named otherwise.
  const names = { ...texts, 'word-seed': texts.wordSeed, 'true-false': texts.trueFalse, 'yes-no-other': texts.yesNo }
  return (
    <PanelSection title={texts.selectPollType}>
      <div className="poll-types">
        {ALL_POLL_KINDS.map((kind) => (
          <ShellButton
            key={kind}
            style="stacked"
            icon={POLL_KINDS[kind].icon}
            text={names[kind]}
            action={() => onChoose(kind)}
          />
        ))}
      </div>
    </PanelSection>
  )
}

interface StepProps<Value> {
  value: Value
  onChange(value: Value): void
  onStart(): unknown
}

/** The letters up to the chosen one are the answers. "A" alone would be no choice. */
export function OptionCountList({ value, onChange, onStart }: StepProps<number>) {
  const texts = i18n.components.panels.Poll
  // With a value of 3, the indexes 0 to 2 lie below it, so A, B and C are marked. A click on D has
  // index 3 and reports 4. A click whose count is below `OPTION_COUNT.least` is dropped.
  return (
    <PanelSection title={texts.multipleOptionsMsg}>
      <div className="poll-choices mod-letters">
        {(['A', 'B', 'C', 'D', 'E'] as const).map((letter, index) => (
          <Choice
            key={letter}
            text={texts[`multipleOption${letter}`]}
            isSelected={index < value}
            onClick={() => index + 1 >= OPTION_COUNT.least && onChange(index + 1)}
          />
        ))}
      </div>
      <StartButton onStart={onStart} />
    </PanelSection>
  )
}

export function ScaleList({ value, onChange, onStart }: StepProps<ScaleKind>) {
  const texts = i18n.components.panels.Poll
  const names = {
    agreement: texts.likertScaleAgreementOption,
    confidence: texts.likertScaleConfidenceOption,
    generic: texts.likertScaleGenericOption,
  }
  return (
    <PanelSection>
      <div className="poll-choices">
        {SCALE_KINDS.map((scale) => (
          <Choice key={scale} text={names[scale]} isSelected={scale === value} onClick={() => onChange(scale)} />
        ))}
      </div>
      <StartButton onStart={onStart} />
    </PanelSection>
  )
}

function Choice({ text, isSelected, onClick }: { text: string; isSelected: boolean; onClick(): unknown }) {
  // The class shows the choice to the eye, `aria-pressed` tells it to a screen reader.
  const look = clsx('button button-secondary', isSelected && 'selected')
  return (
    <button type="button" className={look} aria-pressed={isSelected} onClick={onClick}>
      {text}
    </button>
  )
}

function StartButton({ onStart }: { onStart(): unknown }) {
  const text = i18n.components.panels.Poll.startPollBtnLabel
  return <ShellButton type={1} style="full" wrapperCls="mod-large" icon="p-icon-play" text={text} action={onStart} />
}
