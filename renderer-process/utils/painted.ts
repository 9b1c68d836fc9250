import type { Size } from '#host/types.ts'

const longestPaintMs = 500

/** Waits until what the page shows at this size has reached the screen. */
export async function painted({ width, height }: Size): Promise<void> {
  const end = performance.now() + longestPaintMs
  do await nextFrame()
  while ((innerWidth !== width || innerHeight !== height) && performance.now() < end)
  await seen()
}

/** The browser tells when a marked text is seen for the first time; a new one goes into the frame that is just made. */
function seen(): Promise<void> {
  const mark = document.createElement('span')
  // It must be drawn to be reported, so it is, beneath what the page shows.
  mark.style.cssText = 'position: fixed; z-index: -1; inset: auto auto 45px 50%; color: #fff; font-size: 4px'
  mark.textContent = '.'
  mark.setAttribute('elementtiming', 'mark')
  return new Promise<void>((resolve) => {
    const observer = new PerformanceObserver(end)
    const timer = setTimeout(end, longestPaintMs)
    function end() {
      clearTimeout(timer)
      observer.disconnect()
      mark.remove()
      resolve()
    }
    observer.observe({ type: 'element' })
    document.body.append(mark)
  })
}

function nextFrame(): Promise<unknown> {
  return new Promise((resolve) => {
    requestAnimationFrame(resolve)
    // A window that nobody sees has no frames.
    setTimeout(resolve, longestPaintMs)
  })
}
