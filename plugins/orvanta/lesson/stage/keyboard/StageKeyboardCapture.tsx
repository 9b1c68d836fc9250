import clsx from 'clsx'
import { type ClipboardEvent, type CSSProperties, useEffect, useEffectEvent, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { COMPONENT_ACTION_TYPES } from '../../commands/COMPONENT_ACTION_TYPES.ts'
import { ComponentEditingService, type EditRequest } from '../../commands/ComponentEditingService.ts'
import type { EditHandlers } from '../../commands/sendEdit.ts'
import { comingEdits } from '../../editing/comingEdits.ts'
import type { Component } from '../../model/Component.ts'
import type { Card } from '../../model/Lesson.ts'
import { flushPendingChanges } from '../card/pendingChanges.ts'
import { EditorStateStore } from '../views/EditorStateStore.ts'
import { ComponentClipboard } from './ComponentClipboard.ts'
import { describeComponent } from './describeComponent.ts'
import { COMPONENT_FORMAT, readClipboard } from './readClipboard.ts'
import { belongsElsewhere, CAPTURE_ID, getKeyCapture, isWriting, keyOf, REDO, UNDO } from './shortcuts.ts'

export interface StageKeyboardCaptureProps extends EditHandlers {
  card?: Card
  selectedComponents?: readonly Component[]
}

/** The page's, as what was copied is also wanted after a preview, and in the next lesson. */
const clipboard = new ComponentClipboard()

const UNSEEN: CSSProperties = {
  position: 'absolute',
  width: 1,
  height: 1,
  margin: -1,
  overflow: 'hidden',
  outline: 'none',
  opacity: 0,
}

/**
 * Takes the builder's shortcuts. Every key that is nobody else's moves the focus into an unseen editable element, where
 * the system's own copy, cut and paste then arrive.
 */
export function StageKeyboardCapture({ card, selectedComponents = [], ...src }: StageKeyboardCaptureProps) {
  const element = useRef<HTMLDivElement>(null)

  /** The components as the card holds them now. */
  function requestFor(onCard: Card, chosen: readonly Component[]): EditRequest {
    const components = chosen.flatMap(({ id }) => onCard.components.find((component) => component.id === id) ?? [])
    return { src, card: onCard, components }
  }

  const handleKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!element.current || belongsElsewhere(event)) return
    // From a handle or a tool one writes on in the text that is open.
    const openText = isWriting(event) && EditorStateStore.getFocusInstance()
    if (openText) return openText.focus()
    if (keyOf(event) === 'escape') EditorStateStore.editText(undefined)
    element.current.textContent = '*'
    element.current.focus({ preventScroll: true })
    getSelection()?.selectAllChildren(element.current)
    const action = getKeyCapture(event)
    if (action || event.shiftKey || keyOf(event) === 'escape') event.preventDefault()
    // Each press counts, but a key that is held acts once.
    if (!action || !card || event.repeat) return
    // A stroke that still waits is the last thing done, and so the first to undo.
    flushPendingChanges()
    const request = requestFor(card, selectedComponents)
    if (action === UNDO || action === REDO) ComponentEditingService.undo({ ...request, isRedo: action === REDO })
    else ComponentEditingService.callAction({ ...request, action })
  })

  useEffect(() => {
    const listening = new AbortController()
    const { signal } = listening
    document.addEventListener('keydown', (event) => handleKeyDown(event), { signal })
    element.current?.addEventListener('beforeinput', (event) => event.preventDefault(), { signal })
    return () => listening.abort()
  }, [])

  function handleDidCopy(event: ClipboardEvent): void {
    event.preventDefault()
    if (card) event.clipboardData.setData(COMPONENT_FORMAT, clipboard.copy(requestFor(card, selectedComponents)))
  }

  function handleDidCut(event: ClipboardEvent): void {
    handleDidCopy(event)
    if (!card || selectedComponents.length === 0) return
    ComponentEditingService.callAction({
      ...requestFor(card, selectedComponents),
      action: COMPONENT_ACTION_TYPES.REMOVE,
    })
  }

  function handleDidPaste(event: ClipboardEvent): void {
    // Read from the event: foreign markup never enters the page as it came.
    event.preventDefault()
    if (!card) return
    const request = requestFor(card, selectedComponents)
    void comingEdits.note(clipboard.paste(readClipboard(event.clipboardData), request))
  }

  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: only an editable element gets the clipboard's pictures and markup */}
      <div
        ref={element}
        id={CAPTURE_ID}
        className={clsx(selectedComponents.length === 0 && 'mod-bare')}
        role="textbox"
        aria-label={lang.core.cardComponent.keyboardCapture}
        contentEditable
        spellCheck={false}
        inputMode="none"
        tabIndex={0}
        style={UNSEEN}
        onCopy={handleDidCopy}
        onCut={handleDidCut}
        onPaste={handleDidPaste}
      />
      <span className="ov-hidden-label" role="status">
        {selectedComponents.length === 1 && describeComponent(selectedComponents[0]!)}
      </span>
    </>
  )
}
