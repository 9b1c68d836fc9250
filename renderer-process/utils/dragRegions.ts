import { host } from '../host.ts'

/** Elements of the class `drag` move their window, but for buttons and what carries `no-drag` inside them. */
document.addEventListener('pointerdown', ({ target }) => {
  if (target instanceof Element && target.closest('.drag, .no-drag, button')?.matches('.drag')) host.startDrag()
})
