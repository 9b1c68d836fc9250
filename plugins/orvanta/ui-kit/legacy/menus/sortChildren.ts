// Kept for its names: nothing in the product uses this file.

import { enableTouchDragging } from '../../controls/dnd/touchDragging.ts'

type Handler = (event: DragEvent) => void

export interface SortSettings {
  /** Selector of the part of a child that it is dragged by. */
  handler?: string
  onStart: Handler
  onMove: Handler
  onEnd: Handler
  /** The dragged child has another place than before. */
  onChange: Handler
  /** It was dropped outside and is back where it was. */
  onCancel: Handler
}

export interface Sortable {
  destroy(): void
}

/** Lets the children of a list be put into another order by mouse and finger. */
export function sortChildren(list: HTMLElement, settings: SortSettings): Sortable {
  const watch = new AbortController()
  let dragged: HTMLElement | undefined
  let origin: Element | null = null

  const listen = <Type extends 'pointerdown' | 'dragstart' | 'dragover' | 'dragend' | 'drop'>(
    type: Type,
    handle: (event: HTMLElementEventMap[Type]) => void,
  ) => list.addEventListener(type, handle, { signal: watch.signal })

  listen('pointerdown', ({ target }) => {
    const child = childOf(list, target as Element)
    const grip = settings.handler ? (target as Element).closest(settings.handler) : undefined
    grip?.classList.add('ov-grip')
    if (child) child.draggable = grip !== null
  })
  listen('dragstart', (event) => {
    dragged = childOf(list, event.target as Element)
    if (!dragged) return
    origin = dragged.nextElementSibling
    dragged.classList.add('hint')
    settings.onStart(event)
  })
  listen('dragover', (event) => {
    if (!dragged) return
    event.preventDefault()
    const child = childOf(list, event.target as Element)
    if (child && child !== dragged) moveBeside(dragged, child)
    settings.onMove(event)
  })
  listen('drop', (event) => event.preventDefault())
  listen('dragend', (event) => {
    if (!dragged) return
    const isCancelled = event.dataTransfer?.dropEffect === 'none'
    dragged.classList.remove('hint')
    if (isCancelled) list.insertBefore(dragged, origin)
    const isMoved = dragged.nextElementSibling !== origin
    dragged = undefined
    if (isCancelled) settings.onCancel(event)
    else settings.onEnd(event)
    if (isMoved) settings.onChange(event)
  })
  const stopTouches = enableTouchDragging()
  return {
    destroy() {
      watch.abort()
      stopTouches()
    },
  }
}

function childOf(list: HTMLElement, target: Element): HTMLElement | undefined {
  return [...list.children].find(
    (child): child is HTMLElement => child instanceof HTMLElement && child.contains(target),
  )
}

function moveBeside(dragged: HTMLElement, child: HTMLElement): void {
  const isLater = dragged.compareDocumentPosition(child) & Node.DOCUMENT_POSITION_FOLLOWING
  if (isLater) child.after(dragged)
  else child.before(dragged)
}
