/*
 * Arranges a poll's settings in three containers: a message if there is one, the choices, and the
 * actions. PollOptionConfigBase fills the last of them with a start button and passes the rest
 * through. Neither keeps any state: the chosen value stays with the caller, whose handler has to
 * know it.
 */
import './choose.css'
import clsx from 'clsx'
import { memo, type ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

interface LayoutProps {
  wrapperCls?: string
  MessageUI?: ReactNode
  OptionsUI: ReactNode
  ActionsUI?: ReactNode
}

/** The frame of a poll's second step: a question, its choices, and what starts the poll. */
export const PollOptionConfigLayout = memo(function PollOptionConfigLayout(props: LayoutProps) {
  const { wrapperCls, MessageUI, OptionsUI, ActionsUI } = props
  return (
    <div className={clsx('ov-poll-option-config', wrapperCls)}>
      <div className="ov-poll-option-config__inner">
        {MessageUI && <div className="ov-poll-option-config__message-container">{MessageUI}</div>}
        <div className="ov-poll-option-config__config-container">{OptionsUI}</div>
        <div className="ov-poll-option-config__actions-container">{ActionsUI}</div>
      </div>
    </div>
  )
})

/**
 * A caller can't pass actions of its own, as the start button takes their place.
 */
interface BaseProps extends Omit<LayoutProps, 'ActionsUI'> {
  startText?: string
  onStartPollClick: () => unknown
}

export function PollOptionConfigBase({ wrapperCls, startText, onStartPollClick, ...parts }: BaseProps) {
  // Only a missing text is replaced by the general one.
  const text = startText ?? lang.elementOpenClass.quickPoll.config.startPoll
  // The handler is wrapped so that it gets no arguments from the button. The caller's class is
  // added to the base class and doesn't replace it.
  return (
    <PollOptionConfigLayout
      {...parts}
      wrapperCls={clsx('ov-poll-option-config--base', wrapperCls)}
      ActionsUI={<Button buttonType={1} text={text} icon="p-icon-play-circle" action={() => onStartPollClick()} />}
    />
  )
}
