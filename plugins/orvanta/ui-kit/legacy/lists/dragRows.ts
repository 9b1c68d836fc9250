import { enableTouchDragging } from '../../controls/dnd/touchDragging.ts'

interface DragHandlers {
  onStart: (event: DragEvent) => void
  /** The rows were dropped nowhere. */
  onCancel: (event: DragEvent) => void
  onEnd: (event: DragEvent) => void
}

/** Lets the rows inside be dragged, together with those that are selected. Gives back the function that ends it. */
export function dragRows(list: HTMLElement, { onStart, onCancel, onEnd }: DragHandlers): () => void {
  const watch = new AbortController()
  const options = { signal: watch.signal }
  // Rows come and go: each is made draggable as it is pressed.
  const handlePress = ({ target }: Event) => (target as Element).closest('.item')?.setAttribute('draggable', 'true')
  list.addEventListener('pointerdown', handlePress, { ...options, capture: true })
  list.addEventListener(
    'dragstart',
    (event) => {
      const row = (event.target as Element).closest('.item')
      if (!row) return
      onStart(event)
      showDragged(event, row, list)
    },
    options,
  )
  list.addEventListener(
    'dragend',
    (event) => (event.dataTransfer?.dropEffect === 'none' ? onCancel(event) : onEnd(event)),
    options,
  )
  const stopTouches = enableTouchDragging()
  return () => {
    watch.abort()
    stopTouches()
  }
}

function showDragged(event: DragEvent, row: Element, list: HTMLElement): void {
  const picture = document.createElement('div')
  picture.className = 'ov-list user ov-list-drag'
  const others = [...list.querySelectorAll('.item[aria-selected=true]')].filter((selected) => selected !== row)
  picture.append(...[...others, row].map((dragged) => dragged.cloneNode(true)))
  document.body.append(picture)
  event.dataTransfer?.setDragImage(picture, 0, 0)
  // The browser has taken its picture by then.
  setTimeout(() => picture.remove())
}
