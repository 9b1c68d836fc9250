/*
 * Checks windows as a user would see them: their shape, place, colour and order on the display,
 * and what becomes of clicks and drags. Main moves, hides and closes them, while `display` reads
 * pixels and plays the mouse, so each change is confirmed from outside. The display needs time to
 * follow, which is why most of its readings are polled. Points and colours belong together with
 * the bounds given to `open`, and a change to one needs a change to the other.
 */
import { describe } from 'vitest'
import { decodePng } from '#host/main/capture/pictures.ts'
import { expect, hostScenario } from '../support/hostHarness.ts'

describe('windows', () => {
  hostScenario(
    'a round window floats over what lies beneath, which gets the clicks beside it',
    async ({ open, display }) => {
      const beneath = await open('beneath', '#208060', { x: 100, y: 100, width: 600, height: 400 })
      const wheel = await open('wheel', '#c03050', {
        x: 300,
        y: 200,
        width: 90,
        height: 90,
        alwaysOnTop: true,
        shape: [{ circle: [45, 45, 45] }],
      })
      beneath.focus()
      // The circle's centre is at 345, 245 with radius 45. The points 303, 203 and 387, 287 are
      // about 59 away and show the window beneath, while 345, 202 is 43 away and still belongs to
      // the wheel.
      await expect
        .poll(() => display.colors([345, 245], [303, 203], [387, 287], [345, 202]))
        .toEqual(['#c03050', '#208060', '#208060', '#c03050'])
      await display.takePicture('round window')

      display.click(303, 203)
      await expect.poll(() => beneath.page.evaluate('clicks')).toBe(1)
      display.click(345, 245)
      await expect.poll(() => wheel.page.evaluate('clicks')).toBe(1)
      // Still 1: the click on the wheel didn't go through to the window beneath.
      expect(await beneath.page.evaluate('clicks')).toBe(1)

      // The centre stays at 345, 245, as 220 + 125 and 120 + 125 show, but the radius is now 125.
      // So 345, 122 lies 123 away and inside, 222, 122 about 174 away and outside.
      wheel.setBounds({ x: 220, y: 120, width: 250, height: 250 })
      wheel.setShape([{ circle: [125, 125, 125] }])
      await expect.poll(() => display.colors([345, 122], [222, 122])).toEqual(['#c03050', '#208060'])
      expect(await wheel.page.evaluate('[innerWidth, innerHeight]')).toEqual([250, 250])
    },
  )

  hostScenario(
    'a window is hidden, parked beside the screen and brought back where it was',
    async ({ open, display }) => {
      const window = await open('board', '#3050c0', { x: 800, y: 500, width: 200, height: 200 })
      const isSeen = async () => (await display.colors([900, 600]))[0] === '#3050c0'
      await expect.poll(isSeen).toBe(true)
      window.hide()
      await expect.poll(isSeen).toBe(false)
      expect(window.isVisible()).toBe(false)
      window.show()
      await expect.poll(isSeen).toBe(true)

      // The screen is 1280 by 800, so this puts the window just past its corner. Unlike a hidden
      // one, it still counts as visible, for main and for its page.
      window.setBounds({ x: 1280, y: 800 })
      await expect.poll(isSeen).toBe(false)
      expect(window.isVisible()).toBe(true)
      expect(await window.page.evaluate('document.visibilityState')).toBe('visible')
      window.setBounds({ x: 800, y: 500 })
      await expect.poll(isSeen).toBe(true)
    },
  )

  hostScenario('a window has its own colour until its page has come', async ({ host, open, serve, display }) => {
    const colour = '#6b568e'
    const place = { x: 100, y: 100, width: 200, height: 200 }
    const other = await open('other', '#208060')
    // It never answers, so the window's page never comes and only its own colour can show.
    const silent = await serve(() => {})
    const window = await host.windows.open('slow', silent, { ...place, kind: 'shell', backgroundColor: colour })
    // Both pages share a process, which has its hands full.
    const work = other.page.evaluate('for (const end = Date.now() + 500; Date.now() < end; );')
    let isBusy = true
    work.finally(() => (isBusy = false))
    const seen: string[] = []
    // Gathers every colour that shows while the shared process is busy. White among them would be
    // a flash before the window's own colour.
    while (isBusy) seen.push(...(await display.colors([200, 200])))
    await work
    await expect.poll(() => display.colors([200, 200])).toEqual([colour])
    expect(seen).not.toContain('#ffffff')
    window.close()
    other.close()
  })

  hostScenario('a picture of a window shows all of it, whatever lies over it', async ({ host, open }) => {
    await open('handout', '#3050c0', { x: 1100, y: 600, width: 300, height: 150 })
    const lesson = await open('lesson', '#208060', { x: 0, y: 0, width: 1280, height: 800 })
    lesson.focus()
    const found = await host.capture.windows({ width: 300, height: 150 })
    const { thumbnail } = found.find(({ name }) => name === 'handout')!
    // The thumbnail is a data URL, and its base64 begins after the comma.
    const { width, height, pixels } = await decodePng(Buffer.from(thumbnail.split(',')[1]!, 'base64'))
    // Each pixel takes four bytes, of which the first three are compared. `#3050c0` is 48, 80,
    // 192, and a set with just that entry means that no pixel of the covering window got in.
    const colors = new Set(
      Array.from({ length: width * height }, (_, at) => pixels.subarray(at * 4, at * 4 + 3).join()),
    )
    expect([...colors]).toEqual(['48,80,192'])
  })

  hostScenario('a window opens while the others are closing', async ({ host, open }) => {
    for (let round = 0; round < 5; round++) {
      await open('last', 'white')
      // These closings are not awaited, so the next window opens in their midst. `last` stays
      // until then, so that there is always one window left.
      for (const window of host.windows.all()) if (window.id !== 'last') window.close()
      await open(`next ${round}`, 'white')
      host.windows.get('last')?.close()
      await expect.poll(() => host.windows.all().map(({ id }) => id)).toEqual([`next ${round}`])
    }
  })

  hostScenario('a page moves its window with the mouse', async ({ open, display }) => {
    const window = await open('dragged', '#806020', { x: 900, y: 50, width: 100, height: 100 })
    await window.page.evaluate('void addEventListener("pointerdown", () => host.startDrag())')
    await expect.poll(() => display.colors([950, 100])).toEqual(['#806020'])
    // The pointer grips the window 50 from its left and top edges. That distance stays: at 970,
    // 110 the window is at 920, 60, and at 1050, 200 it is at 1000, 150.
    display.movePointer(950, 100)
    display.press()
    display.movePointer(970, 110)
    await expect.poll(() => window.getBounds()).toMatchObject({ x: 920, y: 60 })
    display.movePointer(1050, 200)
    display.release()
    await expect.poll(() => window.getBounds()).toMatchObject({ x: 1000, y: 150 })
    await expect
      .poll(() => display.colors([1050, 200], [950, 60]))
      .toMatchObject(['#806020', expect.not.stringMatching('#806020')])
    // Thrown into a corner it stays whole.
    display.press()
    // The grip alone would put the window at 1229, 749. It is held at 1280 - 100 and 800 - 100
    // instead.
    display.movePointer(1279, 799)
    display.release()
    await expect.poll(() => window.getBounds()).toMatchObject({ x: 1180, y: 700 })
  })
})
