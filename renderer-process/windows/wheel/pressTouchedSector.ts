import { isSecondPress } from '#foundation/events/countPresses.ts'

/** The sector that the last press was on. */
let touched: HTMLElement | null | undefined

document.addEventListener('pointerdown', noteSector, true)
document.addEventListener('click', pressSector, true)

function noteSector({ clientX, clientY }: PointerEvent): void {
  touched = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[role="menuitem"]')
}

/**
 * Browsers choose for a finger among what is near it, by the boxes around that. Those of the ring's sectors overlap, so the
 * next sector would get many a tap.
 */
function pressSector(event: PointerEvent): void {
  if (event.pointerType !== 'touch' || !touched || touched.contains(event.target as Node)) return
  event.stopPropagation()
  if (!isSecondPress()) touched.click()
}
