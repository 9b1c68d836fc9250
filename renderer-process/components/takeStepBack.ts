/** Presses the way back out of what lies on top: a question, a box, or a panel over another. False when there is none. */
export function takeStepBack(): boolean {
  const ways = [...document.querySelectorAll<HTMLElement>('[data-way-back]')]
  const top = ways.findLast((way) => !way.closest('[inert], .slide-leave, .fade-leave'))
  top?.click()
  return top !== undefined
}
