/** Takes back what two fingers beside a card have enlarged: on the card itself, fingers draw and can't. */
export function showWholePage(): void {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (!viewport || !visualViewport || visualViewport.scale <= 1) return
  const { content } = viewport
  viewport.content = `${content},maximum-scale=1`
  // It may be enlarged again as soon as the browser has followed.
  setTimeout(() => {
    viewport.content = content
  }, 300)
}
