/*
 * Samples that open the legacy windows on demand, one gallery entry for each window or wrapper.
 * Most entries draw a button whose action builds a window and sends its callbacks or events to the
 * log; the wrapper sample keeps its panel in React state instead. One small note panel serves both
 * the wrapper and the plain window.
 */
import { type ReactNode, useState } from 'react'
import { Button } from '../../elements/buttons/Button.tsx'
import type { Gallery, Log } from '../../gallery/gallery.ts'
import { bind } from '../binders/binders.tsx'
import { CloseableConfirmationWidget } from './CloseableConfirmationWidget.tsx'
import { type ConfirmOptions, ConfirmWindow } from './ConfirmWindow.tsx'
import { MessageWindow } from './MessageWindow.tsx'
import { PromptablePanel } from './PromptablePanel.tsx'
import { PromptableWrapper } from './PromptableWrapper.tsx'
import { WindowView } from './WindowView.tsx'

class NotePanel extends PromptablePanel {
  override init(options: object): void {
    // The default comes first, so a given text wins; a text passed as undefined would replace it
    // too, and the panel would then start dirty.
    super.init({ text: '', ...options })
  }

  override isDirty(): boolean {
    // Compares with the default set in init, so an untouched panel is not dirty. The two values
    // have to change together.
    return this.get('text') !== ''
  }

  override _tplContent(): ReactNode {
    return (
      <div className="ov-card">
        <label className="form-row">
          Note
          <input {...bind(this, { value: 'text' }, { className: 'form-control' })} />
        </label>
        <Button text="Cancel" {...bind(this, { click: 'cancelItemClick' })} />
        <Button buttonType={1} text="Done" {...bind(this, { click: '_onPrimaryActionClick' })} />
      </div>
    )
  }
}

const gallery: Gallery = {
  ConfirmWindow: ({ log }) => (
    <>
      <Button text="Ask" action={() => question(log, 'Delete the lesson?')} />
      <Button text="Ask with Enter" action={() => question(log, 'Save the lesson?', { defaultAction: 'yes' })} />
      <Button
        text="Ask twice"
        action={() => {
          // Both questions are opened in one press, without waiting for an answer. Only the second
          // has a cancel handler, which gives it a third button.
          question(log, 'End the session?')
          question(log, 'Keep the answers?', { cancel: log('Keep the answers? cancel') })
        }}
      />
    </>
  ),
  PromptableWrapper: function PromptableWrapperSample({ log }) {
    const [panel, setPanel] = useState<NotePanel>()
    const handleClose = (wrapper: PromptableWrapper) => {
      log('onClose')(wrapper)
      // Without a panel the sample draws its button again. The next press makes a new NotePanel,
      // so the earlier text doesn't come back.
      setPanel(undefined)
    }
    return panel ? (
      <PromptableWrapper panel={panel} onClose={handleClose} />
    ) : (
      <Button text="Write a note" action={() => setPanel(new NotePanel())} />
    )
  },
  MessageWindow: ({ log }) => <Button text="Tell" action={() => tell(log)} />,
  CloseableConfirmationWidget: ({ log }) => <Button text="Warn" action={() => warn(log)} />,
  WindowView: ({ log }) => <Button text="Open a panel" action={() => openPanel(log)} />,
}

export default gallery

/**
 * The options are spread last, so they can replace the title, message and handlers as well as add
 * to them.
 */
function question(log: Log, title: string, options: ConfirmOptions = {}): void {
  ConfirmWindow.show({
    title,
    msg: 'This concerns <b>24 students</b>.',
    yes: log(`${title} yes`),
    no: log(`${title} no`),
    ...options,
  })
}

function tell(log: Log): void {
  const notice = new MessageWindow({
    title: 'Password',
    msg: 'We have sent you a <b>message</b>.',
    // Reads notice when it runs, not when it is made, so the constructor must have returned by
    // then.
    submit: () => {
      log('submit')()
      notice.destroy()
    },
  })
  notice.open().center()
}

function warn(log: Log): void {
  const warning = new CloseableConfirmationWidget({
    title: 'Edit a delivered lesson?',
    warningMsg: 'Students have answered it already.',
    primaryActionButtonTxt: 'Edit a copy',
    secondaryActionButtonTxt: 'Edit anyway',
  })
  // Goes through EVENTS itself, so an event added there is logged without a change here. The
  // logger gets the event's name alone, not its arguments.
  for (const event of Object.values(warning.EVENTS)) warning.bind(event, () => log(event)())
  warning.bind(warning.EVENTS.SECONDARY_BUTTON_CLICKED, () => warning.toggleSecondaryBtn(false))
  warning.bind(warning.EVENTS.DISPOSE, () => warning.destroy())
  warning.show()
}

function openPanel(log: Log): void {
  const panel = new NotePanel()
  const view = new WindowView({ title: 'Note', width: 360, content: panel, onClose: () => view.destroy() })
  // The panel reports through DISPOSE that it is done. The view is destroyed by its own onClose,
  // but the panel has to be destroyed here.
  panel.bind(panel.EVENTS.DISPOSE, () => {
    log('dispose')()
    view.close()
    panel.destroy()
  })
  view.open()
}
