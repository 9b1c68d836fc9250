import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { markEnglish } from '#foundation/locale/markEnglish.ts'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { type Answer, ask, type OpenQuestion } from '../../modals/ask.tsx'
import { watchRoute } from './watchRoute.ts'

type Action = 'yes' | 'no' | 'cancel'

export interface ConfirmOptions extends Partial<Record<Action, () => unknown>> {
  title?: string
  /** The question as HTML. */
  msg?: string
  yesText?: string
  noText?: string
  /** The third button is there only with a text or a callback of its own. */
  cancelText?: string
  /** Yes takes something away for good, and looks like it. */
  isFinal?: boolean
  /** The answer that stands out; by default yes. */
  mainAction?: 'yes' | 'no'
  /** What Enter does. */
  defaultAction?: Action
  /** In pixels. */
  width?: number
}

export interface OpenConfirmWindow {
  close(): void
  /** Settles when the window has gone and its callback has run. */
  readonly closed: Promise<void>
}

/** The newest last. */
let openWindows: OpenQuestion[] = []
let isWatchingRoute = false

/** Asks the user with Yes, No and Cancel. Escape and leaving the page answer No. */
export const ConfirmWindow = {
  show(options: ConfirmOptions = {}): OpenConfirmWindow {
    if (!isWatchingRoute) watchRoute(answerNo)
    isWatchingRoute = true
    const { title, msg, defaultAction = 'cancel', width } = options
    const question = ask({
      title,
      body: (
        <p
          className="ov-modal-window-content"
          style={{ width }}
          // biome-ignore lint/security/noDangerouslySetInnerHtml: sanitised
          dangerouslySetInnerHTML={{ __html: HtmlSanitizer.sanitize(msg) }}
          {...markEnglish(msg)}
        />
      ),
      wrapperCls: width ? 'mod-fit' : undefined,
      answers: answersOf(options),
      defaultAnswer: defaultAction,
    })
    openWindows.push(question)
    const closed = question.answer.then((answer) => {
      openWindows = openWindows.filter((open) => open !== question)
      // Without an answer it was Escape or another page; a window that its owner closes gives an empty one.
      const callback = options[(answer ?? 'no') as Action]
      if (typeof callback === 'function') callback()
    })
    return { close: () => question.close(''), closed }
  },
}

/** What is asked about stands last in every question, so that no button deletes where another one cancelled before. */
function answersOf({ yesText, noText, cancelText, cancel, isFinal, mainAction = 'yes' }: ConfirmOptions): Answer[] {
  const { yesLabel, noLabel, cancelLabel } = lang.elementModal
  const lookOf = (id: Action) => (id === mainAction ? 1 : undefined)
  const answers: Answer[] = [
    { id: 'no', text: noText || noLabel, buttonType: lookOf('no'), wrapperCls: 'button no' },
    {
      id: 'yes',
      text: yesText || yesLabel,
      buttonType: lookOf('yes'),
      wrapperCls: clsx('button yes', isFinal && 'caution'),
    },
  ]
  if (cancelText || cancel) answers.unshift({ id: 'cancel', text: cancelText || cancelLabel, wrapperCls: 'button no' })
  return answers
}

function answerNo(): void {
  for (const question of [...openWindows].reverse()) question.close()
}
