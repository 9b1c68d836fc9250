/*
 * Builds the poll panels of the open-class modal: the list of kinds, and one panel of settings
 * each for multiple choice and scale. The list only reports the clicked kind, and its owner
 * decides what follows. A settings panel keeps the choice in its own state and gives it out when
 * the poll is started. Both share ConfigPanel, which draws the title, the way back and the start
 * button around their choices.
 */
import { type ReactNode, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { OpenClassPanelLayout } from '#ui-kit/layout/OpenClassPanelLayout.tsx'
import { OVOCMHeaderAction } from '../../open-class/blocks/actions.tsx'
import { OVOCMHeaderActionsContainer } from '../../open-class/blocks/header.tsx'
import type { PollKind, ScaleKind } from '../service/pollKinds.ts'
import { PollOptionConfigBase } from './PollOptionConfigLayout.tsx'
import { OptionCountChoice, OVOCMQuickPollOptions, ScaleChoice } from './pollControls.tsx'

interface OptionsPanelProps {
  wrapperCls?: string
  onPollOptionClick: (kind: PollKind) => unknown
}

/** The eight kinds in the open-class modal. */
export function OVOCMQuickPollOptionsPanel({ wrapperCls, onPollOptionClick }: OptionsPanelProps) {
  const { title } = lang.elementOpenClass.quickPoll
  return (
    <OpenClassPanelLayout
      wrapperCls={wrapperCls}
      Title={<h3 className="ov-ocm-panel-header__title">{title}</h3>}
      BodyUI={<OVOCMQuickPollOptions labels={labelKinds()} onPollOptionClick={onPollOptionClick} />}
    />
  )
}

/**
 * Keyed by poll kind, while the texts go by names of their own: 'yes-no-other' takes yesNo,
 * multiple takes multipleChoice and scale takes likert. As a function it reads the texts when a
 * panel renders, not when the module loads.
 */
export function labelKinds() {
  const { options } = lang.elementOpenClass.quickPoll
  // One key finds both the visible text and the spoken one, so a new kind needs an entry in both
  // lists.
  const label = (key: keyof typeof options.ariaLabels) => ({ text: options[key], ariaLabel: options.ariaLabels[key] })
  return {
    creative: label('creative'),
    'word-seed': label('wordSeed'),
    'true-false': label('trueFalse'),
    'yes-no-other': label('yesNo'),
    multiple: label('multipleChoice'),
    scale: label('likert'),
    text: label('text'),
    number: label('number'),
  }
}

/**
 * Choice is what a start hands out: a number for the multiple choice, a ScaleKind for the scale.
 */
interface ConfigPanelProps<Choice> {
  onBackClick: () => unknown
  onStartPollClick: (choice: Choice) => unknown
}

export function OVOCMMultipleChoiceConfigPanel({ onBackClick, onStartPollClick }: ConfigPanelProps<number>) {
  // A start without any change passes 3. The state goes with the panel, so one that mounts anew
  // begins at 3 again.
  const [count, setCount] = useState(3)
  const texts = lang.elementOpenClass.quickPoll.config.multipleChoice
  // The keys stay literal types, so the compiler checks that each has a text and an aria label.
  // Their order is that of the labels on offer.
  const labels = (['a', 'b', 'c', 'd', 'e'] as const).map((key) => ({
    text: texts[key],
    ariaLabel: texts.ariaLabels[key],
  }))
  return (
    <ConfigPanel name="multiple-choice" {...{ texts, onBackClick }} onStartPollClick={() => onStartPollClick(count)}>
      <OptionCountChoice labels={labels} value={count} onChange={setCount} />
    </ConfigPanel>
  )
}

export function OVOCMLikertConfigPanel({ onBackClick, onStartPollClick }: ConfigPanelProps<ScaleKind>) {
  const [ordinalType, setOrdinalType] = useState<ScaleKind>('agreement')
  const texts = lang.elementOpenClass.quickPoll.config.likert
  // Nothing here ties op1 to a ScaleKind. The labels are matched by position, so their order has
  // to follow the one in ScaleChoice.
  const labels = (['op1', 'op2', 'op3'] as const).map((key) => ({ text: texts[key], ariaLabel: texts.ariaLabels[key] }))
  return (
    <ConfigPanel name="likert" {...{ texts, onBackClick }} onStartPollClick={() => onStartPollClick(ordinalType)}>
      <ScaleChoice labels={labels} value={ordinalType} onChange={setOrdinalType} />
    </ConfigPanel>
  )
}

/**
 * With void the frame's start handler takes no value. The two panels add theirs in the function
 * that they pass.
 */
interface FrameProps extends ConfigPanelProps<void> {
  name: string
  texts: { title: string; message: string; ariaLabels: { back: string } }
  children: ReactNode
}

/**
 * The name goes into two classes: 'likert' gives ov-ocm-likert-config-panel outside and
 * ov-ocm-likert-config inside. No start text is passed on, so the button shows the general one of
 * PollOptionConfigBase.
 */
function ConfigPanel({ name, texts, children, onBackClick, onStartPollClick }: FrameProps) {
  return (
    <OpenClassPanelLayout
      wrapperCls={`ov-ocm-${name}-config-panel`}
      Title={<h3 className="ov-ocm-panel-header__title">{texts.title}</h3>}
      ActionsLeft={
        <OVOCMHeaderActionsContainer>
          <OVOCMHeaderAction
            variantCls="--link"
            iconCls="p-icon-chevron-left"
            ariaLabel={texts.ariaLabels.back}
            onClick={() => onBackClick()}
          />
        </OVOCMHeaderActionsContainer>
      }
      BodyUI={
        <PollOptionConfigBase
          wrapperCls={`ov-ocm-${name}-config`}
          MessageUI={<p>{texts.message}</p>}
          OptionsUI={children}
          onStartPollClick={onStartPollClick}
        />
      }
    />
  )
}
