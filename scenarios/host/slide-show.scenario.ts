/*
 * Puts a round window over another program's full-screen page and follows where typed keys go as
 * the two are clicked, blurred and closed. Each page gathers its keys in `keys`, while the colours
 * on the display tell which window lies on top.
 */
import type { HostPage } from '#host/main/types.ts'
import { expect, hostScenario } from '../support/hostHarness.ts'
import { openOtherProgram } from '../support/otherProgram.ts'

const hearKeys = `keys = ''; void addEventListener('keydown', ({ key }) => (keys += key))`

hostScenario(
  'a floating window stays in sight over a slide show, is typed into, and gives the keyboard back',
  async ({ open, display }) => {
    const slides = await openOtherProgram(display, `<body style="background:#102030"><script>${hearKeys}</script>`)
    // Gives a function that can be polled. Emptying `keys` before each press keeps earlier tries
    // from adding up to `aa`.
    const isTypedInto = (page: { evaluate: HostPage<never>['evaluate'] }) => async () => {
      await page.evaluate(`keys = ''`)
      display.pressKeys('a')
      return page.evaluate('keys')
    }
    const session = await slides.page.context().newCDPSession(slides.page)
    const { windowId } = await session.send('Browser.getWindowForTarget')
    const wheel = await open('wheel', '#c03050', {
      x: 300,
      y: 200,
      width: 120,
      height: 120,
      alwaysOnTop: true,
      shape: [{ circle: [60, 60, 60] }],
    })
    await wheel.page.evaluate(hearKeys)
    // A window that has only just come would not hear it.
    await expect.poll(() => display.colors([100, 300])).toEqual(['#102030'])
    await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'fullscreen' } })
    // The first point is the circle's centre, 300 + 60 and 200 + 60. The last lies in the window's
    // square but about 78 from the centre, outside the radius of 60, so the slides show there.
    const isOver = () => display.colors([360, 260], [1200, 20], [305, 205])
    await expect.poll(isOver).toEqual(['#c03050', '#102030', '#102030'])
    display.click(900, 700)
    await expect.poll(isTypedInto(slides.page)).toBe('a')
    expect(await isOver()).toEqual(['#c03050', '#102030', '#102030'])

    display.click(360, 260)
    await expect.poll(isTypedInto(wheel.page)).toBe('a')
    wheel.blur()
    await expect.poll(isTypedInto(slides.page)).toBe('a')
    display.click(360, 260)
    await expect.poll(isTypedInto(wheel.page)).toBe('a')
    wheel.close()
    await expect.poll(isTypedInto(slides.page)).toBe('a')
    await slides.end()
  },
)
