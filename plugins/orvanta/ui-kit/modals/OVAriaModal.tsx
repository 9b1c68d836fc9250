import clsx from 'clsx'
import { type MouseEvent, memo, type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { Dialog, Modal, ModalOverlay } from 'react-aria-components'
import { isSecondPress } from '#foundation/events/countPresses.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { useCover } from '#foundation/routing/useCover.ts'
import { PageLocale } from '../elements/PageLocale.tsx'
import { askToDiscard } from './askToDiscard.ts'
import { catchSecondPress } from './catchSecondPress.ts'

export interface OVAriaModalProps {
  active?: boolean
  /** An alert dialog: something is asked or lost. */
  alert?: boolean
  focusDialog?: boolean
  /** Selector of the element that has the focus first. */
  initialFocus?: string
  underlayClickExits?: boolean
  escapeExits?: boolean
  verticallyCenter?: boolean
  /** The application's root element. The dialog needs no help to hide the page from screen readers. */
  appNodeId?: string
  underlayColor?: string
  wrapperCls?: string
  useBasicStyles?: boolean
  titleText?: string
  titleId?: string
  onEnter?: () => unknown
  /** Escape, the browser's Back or a click beside the dialog. The dialog stays until its owner sets `active` to false. */
  onExit?: () => unknown
  /** Whether that would lose something. It is asked first then; a Cancel button is pressed on purpose. */
  isDirty?: () => boolean
  onUnderlayClick?: () => unknown
  children?: ReactNode
}

/** The accessible dialog that all modals stand on. */
export const OVAriaModal = memo(function OVAriaModal({
  active = false,
  alert = false,
  focusDialog = true,
  initialFocus,
  underlayClickExits = true,
  escapeExits = true,
  verticallyCenter = true,
  underlayColor = 'var(--ov-scrim)',
  wrapperCls = '',
  useBasicStyles = false,
  titleText,
  titleId,
  onEnter,
  onExit,
  isDirty,
  onUnderlayClick,
  children,
}: OVAriaModalProps) {
  const handleExit = async () => {
    if (!isDirty?.() || (await askToDiscard())) onExit?.()
  }
  useCover(active && escapeExits && Boolean(onExit), handleExit)
  const handleUnderlayClick = (event: MouseEvent) => {
    if (event.target === event.currentTarget) onUnderlayClick?.()
  }
  return (
    <PageLocale>
      <ModalOverlay
        isOpen={active}
        isDismissable={underlayClickExits}
        isKeyboardDismissDisabled={!escapeExits}
        shouldCloseOnInteractOutside={() => !isSecondPress()}
        onOpenChange={handleExit}
        className={clsx(
          'ov-base-modal-underlay',
          wrapperCls && `${wrapperCls}-underlay`,
          verticallyCenter && 'mod-vertical-center',
        )}
        style={{ backgroundColor: underlayColor }}
        onClick={handleUnderlayClick}
        data-layer
      >
        <Modal className="ov-base-modal-frame">
          <Dialog
            role={alert ? 'alertdialog' : 'dialog'}
            className={clsx('ov-base-modal', wrapperCls, useBasicStyles && 'ov-base-modal--basic-styles')}
            aria-label={titleText}
            aria-labelledby={titleText ? undefined : titleId}
          >
            <Entrance initialFocus={initialFocus ?? (focusDialog ? undefined : FOCUSABLE)} onEnter={onEnter} />
            {escapeExits && <LostEscape onEscape={handleExit} />}
            {isDirty && <LeavingGuard isDirty={isDirty} />}
            {children}
          </Dialog>
        </Modal>
      </ModalOverlay>
    </PageLocale>
  )
})

const DIALOG = '[role$="dialog"]'
const FOCUSABLE = 'button:enabled, input:enabled, select:enabled, textarea:enabled, a[href], [tabindex="0"]'

/** Runs once the dialog stands; its effect comes before the dialog would take the focus itself. */
function Entrance({ initialFocus, onEnter }: { initialFocus?: string; onEnter?: () => unknown }) {
  const marker = useRef<HTMLSpanElement>(null)
  const first = useRef({ initialFocus, onEnter })
  useEffect(() => {
    const { initialFocus, onEnter } = first.current
    const dialog = marker.current!.parentElement!
    if (initialFocus) dialog.querySelector<HTMLElement>(initialFocus)?.focus()
    onEnter?.()
    return catchSecondPress
  }, [])
  return <span ref={marker} hidden />
}

/** What is written in the dialog also holds the page below it. */
function LeavingGuard({ isDirty }: { isDirty: () => boolean }) {
  const isUnsaved = useEffectEvent(isDirty)
  useEffect(() => guardLeaving(() => isUnsaved(), askToDiscard), [])
  return null
}

/** Hears Escape while nothing has the focus: the button that had it may be off by now, or gone. */
function LostEscape({ onEscape }: { onEscape: () => void }) {
  const marker = useRef<HTMLSpanElement>(null)
  const handleKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const isOnTop = [...document.querySelectorAll(DIALOG)].at(-1) === marker.current?.closest(DIALOG)
    if (event.key !== 'Escape' || event.target !== document.body || !isOnTop) return
    event.stopPropagation()
    onEscape()
  })
  useEffect(() => {
    const watch = new AbortController()
    // On its way down, or the press that has just opened the dialog would close it.
    const options = { capture: true, signal: watch.signal }
    window.addEventListener('keydown', (event) => handleKeyDown(event), options)
    return () => watch.abort()
  }, [])
  return <span ref={marker} hidden />
}
