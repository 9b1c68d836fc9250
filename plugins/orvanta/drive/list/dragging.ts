import type { Folder } from './toListRequest.ts'

/** An item of a list, or a folder of a tree. */
export type Dragged = Folder & { id: string }

/** What is being dragged on the page. A drag's own data can't be read before the drop. */
export const dragging = { items: [] as Dragged[] }

interface DropZone<Target> {
  /** The folder under the pointer and its row, where things may be put. */
  targetOf: (element: Element) => { folder: Target; row: Element } | undefined
  onDrop: (items: Dragged[], folder: Target) => void
}

/** Lets dragged items be dropped on the folders inside an element. Gives back the function that ends it. */
export function acceptDrops<Target extends { id: string }>(
  element: HTMLElement,
  { targetOf, onDrop }: DropZone<Target>,
) {
  const watch = new AbortController()
  const { signal } = watch
  let marked: Element | undefined
  const mark = (row?: Element) => {
    marked?.removeAttribute('data-drop-goal')
    row?.setAttribute('data-drop-goal', '')
    marked = row
  }
  const goalOf = (event: DragEvent) => {
    const goal = dragging.items.length > 0 ? targetOf(event.target as Element) : undefined
    return dragging.items.some(({ id }) => id === goal?.folder.id) ? undefined : goal
  }
  const handleOver = (event: DragEvent) => {
    const goal = goalOf(event)
    mark(goal?.row)
    if (goal) event.preventDefault()
  }
  const handleDrop = (event: DragEvent) => {
    const goal = goalOf(event)
    mark()
    if (!goal) return
    event.preventDefault()
    onDrop(dragging.items, goal.folder)
  }
  const handleEnd = () => {
    dragging.items = []
    mark()
  }
  element.addEventListener('dragenter', handleOver, { signal })
  element.addEventListener('dragover', handleOver, { signal })
  element.addEventListener('dragleave', () => mark(), { signal })
  element.addEventListener('drop', handleDrop, { signal })
  document.addEventListener('dragend', handleEnd, { signal })
  return () => watch.abort()
}
