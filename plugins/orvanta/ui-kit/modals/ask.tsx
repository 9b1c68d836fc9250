import clsx from 'clsx'
import { when } from 'mobx'
import { type ReactNode, useEffect, useEffectEvent, useId, useRef, useSyncExternalStore } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { lang } from '#foundation/locale/lang.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { Button, type ButtonType } from '../elements/buttons/Button.tsx'
import { CloseButton } from './CloseButton.tsx'
import { ModalLayout } from './ModalLayout.tsx'
import { OVAriaModal } from './OVAriaModal.tsx'
import { ownsEnter } from './ownsEnter.ts'

export interface Answer {
  id: string
  text: string
  buttonType?: ButtonType
  icon?: string
  wrapperCls?: string
  /** The window stays open after this answer; its owner closes it. */
  staysOpen?: boolean
}

export interface Question {
  title?: string
  body?: ReactNode
  wrapperCls?: string
  /** In the order of the buttons; without any, yes and no. */
  answers?: Answer[]
  /** The answer that has the focus first and that Enter gives. It may be one without a button. */
  defaultAnswer?: string
  /** A cross in the corner, which closes without an answer. */
  closable?: boolean
  /** Neither Escape nor Back closes the window, and the browser asks before its page goes: what it shows is nowhere else. */
  staysUntilAnswered?: boolean
  /**
   * Whether there still is what the question is about, read from observable state. Once there isn't, as when a test has
   * been stopped meanwhile, the window closes without an answer.
   */
  holds?: () => boolean
  onAnswer?: (id: string) => void
}

export interface OpenQuestion {
  /** The id of the answer that closed the window, or null when it was closed without one. */
  readonly answer: Promise<string | null>
  /** Changes texts, answers or the body while the window is open. */
  update(changes: Partial<Question>): void
  close(answer?: string | null): void
}

interface Entry extends OpenQuestion {
  key: number
  question: Question
}

/** The open questions, newest last: only the newest can be answered. */
let stack: readonly Entry[] = []
let nextKey = 1
let showStack: (() => void) | undefined

/** Asks the user from anywhere in the code, over whatever is shown. */
export function ask(question: Question): OpenQuestion {
  const { promise, resolve } = withResolvers<string | null>()
  const key = nextKey++
  const close = (answer: string | null = null) => {
    setStack(stack.filter((entry) => entry.key !== key))
    resolve(answer)
  }
  const update = (changes: Partial<Question>) =>
    setStack(
      stack.map((entry) => (entry.key === key ? { ...entry, question: { ...entry.question, ...changes } } : entry)),
    )
  const entry: Entry = { key, question, answer: promise, update, close }
  setStack([...stack, entry])
  const { holds } = question
  if (holds) {
    const stopWatching = when(
      () => !holds(),
      () => close(),
    )
    void promise.then(stopWatching)
  }
  return entry
}

function setStack(entries: readonly Entry[]): void {
  stack = entries
  if (!showStack) mountStack()
  showStack?.()
}

function mountStack(): void {
  const holder = document.createElement('div')
  document.body.append(holder)
  flushSync(() => createRoot(holder).render(<Questions />))
}

function subscribe(onChange: () => void): () => void {
  showStack = onChange
  return () => {
    showStack = undefined
  }
}

function Questions() {
  const entries = useSyncExternalStore(subscribe, () => stack)
  return entries.map((entry) => <QuestionWindow key={entry.key} entry={entry} />)
}

function QuestionWindow({ entry }: { entry: Entry }) {
  const { title, body, wrapperCls, closable, staysUntilAnswered, defaultAnswer, onAnswer } = entry.question
  const { noLabel, yesLabel } = lang.elementModal
  const { answers = noOrYes(noLabel, yesLabel) } = entry.question
  const bodyId = useId()
  const handleAnswer = ({ id, staysOpen }: Answer) => {
    onAnswer?.(id)
    if (!staysOpen) entry.close(id)
  }
  const handleEnter = () => {
    const answer = answers.find(({ id }) => id === defaultAnswer)
    if (answer) handleAnswer(answer)
    else if (defaultAnswer !== undefined) entry.close(defaultAnswer)
  }
  return (
    <OVAriaModal
      active
      alert
      titleText={title}
      titleId={bodyId}
      wrapperCls={clsx('modal-window ov-question', wrapperCls)}
      underlayClickExits={false}
      initialFocus={defaultAnswer === undefined ? undefined : `[data-answer="${CSS.escape(defaultAnswer)}"] button`}
      onExit={() => staysUntilAnswered || entry.close()}
    >
      <ModalLayout
        Header={
          (title || closable) && (
            <>
              <h2>{title}</h2>
              {closable && <CloseButton onClose={() => entry.close()} />}
            </>
          )
        }
        Body={
          <div className="ov-modal-layout__body-inner" id={bodyId} ref={letKeysScroll}>
            {body}
            {staysUntilAnswered && <PageKeeper />}
            <EnterKey onEnter={handleEnter} />
          </div>
        }
        Footer={
          <div className="ov-modal-layout__footer-actions">
            {answers.map((answer) => (
              <span key={answer.id} data-answer={answer.id}>
                <Button
                  buttonType={answer.buttonType}
                  text={answer.text}
                  icon={answer.icon}
                  wrapperCls={answer.wrapperCls}
                  type={answer.id === defaultAnswer ? 'submit' : 'button'}
                  action={() => handleAnswer(answer)}
                />
              </span>
            ))}
          </div>
        }
      />
    </OVAriaModal>
  )
}

/** The frame of a text that is too long for it takes the focus, as the keys only scroll what has it. */
function letKeysScroll(text: HTMLElement | null): void {
  const frame = text?.parentElement
  if (frame && frame.scrollHeight > frame.clientHeight) frame.tabIndex = 0
}

/** Has the browser ask before the page is closed or loaded afresh. */
function PageKeeper() {
  useEffect(() => {
    const watch = new AbortController()
    window.addEventListener('beforeunload', (event) => event.preventDefault(), { signal: watch.signal })
    return () => watch.abort()
  }, [])
  return null
}

/** Hears Enter wherever the focus is in the dialog, but not the press that has opened it and is still held. */
function EnterKey({ onEnter }: { onEnter: () => void }) {
  const marker = useRef<HTMLSpanElement>(null)
  const handleEnter = useEffectEvent(onEnter)
  useEffect(() => {
    const dialog = marker.current?.closest<HTMLElement>('[role$="dialog"]')
    const watch = new AbortController()
    const { signal } = watch
    let isPressed = false
    const handleKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Enter') return
      if (event.repeat) event.preventDefault()
      else isPressed = !ownsEnter(event.target!)
    }
    const handleKeyUp = (event: KeyboardEvent) => {
      if (event.key === 'Enter' && isPressed) handleEnter()
      isPressed = false
    }
    dialog?.addEventListener('keydown', handleKeyDown, { signal })
    dialog?.addEventListener('keyup', handleKeyUp, { signal })
    return () => watch.abort()
  }, [])
  return <span ref={marker} hidden />
}

/** What leaves all as it is, and what is asked about. That may look like what can't be taken back. */
export const noOrYes = (no: string, yes: string, look?: 'caution' | false): Answer[] => [
  { id: 'no', text: no },
  { id: 'yes', text: yes, buttonType: 1, wrapperCls: look || undefined },
]
