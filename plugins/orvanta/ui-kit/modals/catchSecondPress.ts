const DOUBLE_PRESS = { time: 500, distance: 40 }

let latest: MouseEvent | undefined

globalThis.document?.addEventListener('click', (event) => (latest = event), true)

/**
 * Keeps the second press of a double one from what lies under the dialog that the first has closed: a board would draw or
 * move at once, before anybody can tell that the press is a second one.
 */
export function catchSecondPress(): void {
  // A key's press has no place.
  if (!latest || (!latest.clientX && !latest.clientY)) return
  if (performance.now() - latest.timeStamp > DOUBLE_PRESS.time) return
  const catcher = document.createElement('div')
  catcher.className = 'ov-press-catcher'
  // Windows that close by a press beside them take no notice of it.
  catcher.dataset.reactAriaTopLayer = 'true'
  // The focus has just gone back to where it was.
  catcher.addEventListener('mousedown', (event) => event.preventDefault())
  const { time, distance } = DOUBLE_PRESS
  const [left, top] = [latest.clientX - distance, latest.clientY - distance]
  Object.assign(catcher.style, {
    left: `${left}px`,
    top: `${top}px`,
    width: `${2 * distance}px`,
    height: `${2 * distance}px`,
  })
  document.body.append(catcher)
  setTimeout(() => catcher.remove(), time)
}
