/*
 * Shows the dialogs of this folder as live examples, keyed by component name. Most dialogs stand
 * in an Opener, which holds whether its example is open and hands that, with a way to close it, to
 * a render function. Callbacks go to the `log` an example is given; where the owner has to close
 * the dialog, `reported` joins the two. The examples of `ask` need no Opener, as that keeps its
 * own stack of open questions.
 */
import { type ReactNode, useState } from 'react'
import { Button } from '../elements/buttons/Button.tsx'
import type { Gallery, Log } from '../gallery/gallery.ts'
import { ask } from './ask.tsx'
import { BuilderExitModal } from './BuilderExitModal.tsx'
import { ConfirmationModal } from './ConfirmationModal.tsx'
import { Modal } from './Modal.tsx'
import { DefaultModalFooter, DefaultModalHeader, ModalLayout } from './ModalLayout.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter, ModalWindowHeader } from './ModalWindow.tsx'
import { OVAriaModal } from './OVAriaModal.tsx'
import { TabbedModal } from './TabbedModal.tsx'

const gallery: Gallery = {
  // `onExit` only logs here, so Escape or a click beside the dialog leaves it open: `active`
  // changes only through the Close button. That shows the rule that a dialog stays until its owner
  // ends it.
  OVAriaModal: ({ log }) => (
    <Opener>
      {(active, close) => (
        <OVAriaModal active={active} titleText="Class 7B" onEnter={log('onEnter')} onExit={log('onExit')}>
          <ModalLayout Body={<p>Escape asks; the button closes.</p>} Footer={<Button text="Close" action={close} />} />
        </OVAriaModal>
      )}
    </Opener>
  ),
  Modal: ({ log }) => (
    <Opener>
      {(active, close) => (
        <Modal
          active={active}
          headerText="Choose Attachment"
          showHeader
          showFooter
          submitButtonText="Attach"
          submitButtonAction={log('submitButtonAction')}
          onClose={reported(log, 'onClose', close)}
        >
          <label className="form-row">
            Link
            <input className="form-control" />
          </label>
        </Modal>
      )}
    </Opener>
  ),
  // Layout parts without a dialog around them are drawn in place and need no Opener.
  ModalLayout: () => (
    <ModalLayout Header={<h2>Header</h2>} Body={<p>Body</p>} Footer={<Button buttonType={1} text="Save" />} />
  ),
  DefaultModalHeader: () => <DefaultModalHeader wrapperCls="ov-modal__header" title="Lesson properties" />,
  DefaultModalFooter: () => <DefaultModalFooter wrapperCls="ov-modal__footer">Footer</DefaultModalFooter>,
  ConfirmationModal: ({ log }) => (
    <>
      <Opener>
        {(isActive, close) => (
          <ConfirmationModal
            isActive={isActive}
            titleText="Delete Question"
            bodyText="Are you sure you want to delete this question?"
            onModalConfirm={log('onModalConfirm')}
            onModalExit={reported(log, 'onModalExit', close)}
          />
        )}
      </Opener>
      <Opener text="Only close">
        {(isActive, close) => (
          <ConfirmationModal
            isActive={isActive}
            useCloseOnly
            titleText="Class is full"
            bodyText="Nobody else can join."
            onModalConfirm={log('onModalConfirm')}
            onModalExit={reported(log, 'onModalExit', close)}
          />
        )}
      </Opener>
      <Button text="Ask twice" action={() => askTwice(log)} />
      <Button text="Ask at length" action={askAtLength} />
    </>
  ),
  // Without `headerText`, Header or Footer, this shows the default texts. `onExit` has to travel
  // in `modalProps`, as TabbedModal has no such prop itself.
  TabbedModal: ({ log }) => (
    <Opener>
      {(active, close) => (
        <TabbedModal active={active} modalProps={{ onExit: reported(log, 'onExit', close) }}>
          <p>Tabs stand here.</p>
        </TabbedModal>
      )}
    </Opener>
  ),
  BuilderExitModal: ({ log }) => (
    <Opener>
      {(isActive, close) => (
        <BuilderExitModal
          isActive={isActive}
          isSaveAsVisible
          onSave={reported(log, 'onSave', close)}
          onSaveAs={reported(log, 'onSaveAs', close)}
          onDontSave={reported(log, 'onDontSave', close)}
          onCancel={reported(log, 'onCancel', close)}
        />
      )}
    </Opener>
  ),
  // There is no `active` here: the window is open as long as it is mounted, so `isOpen &&` opens
  // it and takes it away. "Done" closes without a log entry, while `onClose` logs first.
  ModalWindow: ({ log }) => (
    <Opener>
      {(isOpen, close) =>
        isOpen && (
          <ModalWindow
            title="Receipt"
            onClose={reported(log, 'onClose', close)}
            onEnter={log('onEnter')}
            promiseOverlayDidClick={log('promiseOverlayDidClick')}
          >
            <ModalWindowBody>
              <p>One lesson, no charge.</p>
            </ModalWindowBody>
            <ModalWindowFooter>
              <Button buttonType={1} text="Done" action={close} />
            </ModalWindowFooter>
          </ModalWindow>
        )
      }
    </Opener>
  ),
  // With `closable` off and no `onClose` given, the Accept button is what sets the Opener back to
  // closed.
  ModalWindowHeader: () => (
    <Opener>
      {(isOpen, close) =>
        isOpen && (
          <ModalWindow closable={false}>
            <ModalWindowHeader title="Terms" />
            <ModalWindowBody>Please read them.</ModalWindowBody>
            <ModalWindowFooter>
              <Button buttonType={1} text="Accept" action={close} />
            </ModalWindowFooter>
          </ModalWindow>
        )
      }
    </Opener>
  ),
  ModalWindowBody: () => <ModalWindowBody>Body</ModalWindowBody>,
  ModalWindowFooter: () => <ModalWindowFooter>Footer</ModalWindowFooter>,
}

export default gallery

interface OpenerProps {
  text?: string
  children: (isOpen: boolean, close: () => void) => ReactNode
}

/**
 * The render function is also called while closed, with `isOpen` false. So dialogs with an
 * `active` prop stay mounted between openings, and others must check `isOpen` themselves. Each
 * Opener has its own state, so two in one example open independently.
 */
function Opener({ text = 'Open', children }: OpenerProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button text={text} action={() => setOpen(true)} />
      {children(isOpen, () => setOpen(false))}
    </>
  )
}

/**
 * `log(name)` gives a handler, hence the second pair of brackets. The returned function takes no
 * arguments, so whatever the dialog passes to its callback is not logged.
 */
function reported(log: Log, name: string, act: () => void) {
  return () => {
    log(name)()
    act()
  }
}

/**
 * Both questions are on the stack before the first await, so the second covers the first. Pressing
 * Enter in it gives 'yes', its default; the first has no default, so Enter outside its buttons
 * does nothing there. Escape closes either with null.
 */
async function askTwice(log: Log) {
  const first = ask({ title: 'End session', body: <p>24 students will leave.</p> })
  const second = ask({
    title: 'Save answers',
    body: <p>Some answers aren’t saved yet.</p>,
    defaultAnswer: 'yes',
  })
  // The newest is awaited first, as it has to be answered before the one below can be reached.
  log('second')(await second.answer)
  log('first')(await first.answer)
}

/**
 * Forty lines, "Essay of week 1" to "Essay of week 40", are meant to outgrow the question's frame;
 * once they do, `ask` makes that frame focusable so that keys can scroll it. The answer is not
 * used.
 */
function askAtLength() {
  const homework = Array.from({ length: 40 }, (_, week) => `Essay of week ${week + 1}`)
  const body = (
    <ul>
      {homework.map((name) => (
        <li key={name}>{name}</li>
      ))}
    </ul>
  )
  ask({ title: 'Unlock rubric', body, defaultAnswer: 'no' })
}
