/*
 * Stories about the wheel, seen from three sides: what its page holds, where its window stands,
 * and which colours are on the display. The window changes its size with what it shows, so placeOf
 * reads place and size from inside the page, and display.colors checks that the desktop shows
 * where the wheel draws nothing. Pictures wait for settled, because opening and closing moves the
 * window. The story about a lost network adds a test server and signs in through the panels; the
 * others start none.
 */
import type { Page } from 'playwright-core'
import { PASSWORD, startTestServer } from '#tenant-server/src/testServer.ts'
import { atRest } from '../support/atRest.ts'
import { expect, shellScenario } from '../support/shellHarness.ts'
import { sendTo } from '../support/shellPort.ts'
import { cardOn } from '../support/stagePage.ts'
import { Fingers, tap } from '../support/touch.ts'
import { pressOnWheel, WHITEBOARD } from '../support/whiteboardHarness.ts'

shellScenario(
  'a teacher opens the ring and panels around a hub that stays, and moves it by mouse and by touch',
  async ({ display, desktopColor, startShell, findPage }) => {
    void startShell()
    const wheel = await findPage('wheel')
    const hubOnScreen = () => display.colors([1138, 650], [1138, 635])
    await expect.poll(hubOnScreen).toEqual(['#6b568e', '#ffffff'])

    await expect.poll(() => wheel.evaluate(() => localStorage.getItem('first-run-date'))).not.toBeNull()
    // Not awaited yet: the observer must be in place before the press that sets the window moving,
    // and its promise settles only once that has begun.
    const pressable = pressableWhileMoving(wheel)
    await press(wheel, 'Open the wheel')
    expect(await pressable).toEqual([])
    // The ring's edge is white, and beside it the desktop shows.
    await expect.poll(() => display.colors([1138, 553], [1030, 560])).toEqual(['#ffffff', desktopColor])
    // The ring grows evenly around the hub: from [1093, 630, 90, 90] by 80 on each side to 1013,
    // 550 and 250 by 250. The centre stays at 1138, 675, so the hub keeps its place.
    expect(await placeOf(wheel)).toEqual([1013, 550, 250, 250])
    expect(await wheel.locator('.wheel-icon').evaluateAll(turns)).toEqual(Array(9).fill(0))
    await settled(wheel)
    await display.takePicture('wheel ring')

    // Close to the next sector, a finger presses the one that it is on.
    await tap(wheel, { x: 37, y: 72 })
    await wheel.getByRole('button', { name: 'Create new' }).waitFor()
    await press(wheel, 'Close the wheel')

    // A panel has the whole screen's room, so this one pushes the hub inwards and lets it back.
    await wheel.getByRole('menuitem', { name: 'Menu' }).click()
    await wheel.getByRole('heading', { name: 'Menu' }).waitFor()
    // The window now ends at the screen's right and bottom edges, 930 + 350 = 1280 and 100 + 700 =
    // 800. Of the points below, 1000, 680 lies inside it, beside the hub, and still shows the
    // desktop.
    await expect.poll(() => placeOf(wheel)).toEqual([930, 100, 350, 700])
    await expect
      .poll(() => display.colors([1105, 400], [925, 400], [1000, 680]))
      .toEqual(['#ffffff', desktopColor, desktopColor])
    await settled(wheel)
    await display.takePicture('wheel panel large')
    await press(wheel, 'Close the wheel')
    await expect.poll(() => placeOf(wheel)).toEqual([1013, 550, 250, 250])

    await wheel.getByRole('menuitem', { name: 'Poll' }).click()
    await expect.poll(async () => (await placeOf(wheel))[2]).toBe(350)
    await expect.poll(() => display.colors([1105, 400])).toEqual(['#ffffff'])
    await settled(wheel)
    await display.takePicture('wheel panel signed out')
    await press(wheel, 'Close the wheel')
    await press(wheel, 'Close the wheel')
    await expect.poll(() => placeOf(wheel)).toEqual([1093, 630, 90, 90])
    await expect.poll(() => display.colors([1138, 553], [1030, 675])).toEqual([desktopColor, desktopColor])

    const fingers = await Fingers.on(wheel)
    await fingers.press({ x: 45, y: 45 })
    // A place is measured from the window, which has moved along after the second step.
    await fingers.slide({ x: 45, y: 45 }, { x: 5, y: 5 }, 2)
    await fingers.lift()
    // The finger went 40 left and 40 up, and so did the window: 1093 - 40 = 1053 and 630 - 40 =
    // 590. The button's name below shows that the drag didn't also count as a press.
    await expect.poll(() => placeOf(wheel)).toEqual([1053, 590, 90, 90])
    await wheel.getByRole('button', { name: 'Open the wheel' }).waitFor()
  },
)

shellScenario(
  'a display that changes its resolution keeps the wheel within reach and the whiteboard whole',
  async ({ display, startShell, findPage, onTestFailed }) => {
    // The stories after it share the display.
    onTestFailed(() => display.setResolution(1280, 800))
    void startShell()
    const wheel = await findPage('wheel')
    await pressOnWheel(wheel, 'Whiteboard')
    await press(wheel, 'Close the wheel')
    const whiteboard = await findPage(WHITEBOARD)
    // The window's width, then the card's width and height. The card keeps 8:5, so at 1024 by 600
    // the height decides: 600 × 1.6 = 960, which leaves room at the sides.
    const sizes = async () => {
      const { width, height } = (await cardOn(whiteboard).boundingBox())!
      return [await whiteboard.evaluate(() => innerWidth), Math.round(width), Math.round(height)]
    }
    await expect.poll(sizes).toEqual([1280, 1280, 800])
    await display.setResolution(1024, 600)
    // The wheel keeps its distance from the right and bottom edges: 1280 - 1093 - 90 = 97 is also
    // 1024 - 837 - 90, and 800 - 630 - 90 = 80 is also 600 - 430 - 90.
    await expect.poll(() => placeOf(wheel)).toEqual([837, 430, 90, 90])
    await expect.poll(sizes).toEqual([1024, 960, 600])
    await pressOnWheel(wheel, 'Whiteboard')
    await display.setResolution(1280, 800)
    await pressOnWheel(wheel, 'Whiteboard')
    await expect.poll(sizes).toEqual([1280, 1280, 800])
  },
)

shellScenario('a teacher reaches the panels and comes back by keyboard', async ({ startShell, findPage }) => {
  void startShell()
  const wheel = await findPage('wheel')
  await wheel.getByRole('button', { name: 'Open the wheel' }).focus()
  // One path, in which each row starts where the row before left the focus. Escape goes back a
  // level at a time: from the inner page to the button that opened it, then to the hub, and then
  // the ring closes.
  for (const [key, reached] of [
    ['Enter', 'Close the wheel'],
    ['Tab', 'Apps'],
    ['ArrowRight', 'Pen'],
    ['ArrowLeft', 'Apps'],
    ['Enter', 'Create new'],
    ['Enter', 'Back'],
    ['Escape', 'Create new'],
    ['Escape', 'Close the wheel'],
    ['Escape', 'Open the wheel'],
  ] as const) {
    await wheel.keyboard.press(key)
    await expect.poll(() => wheel.evaluate(nameOfFocused)).toBe(reached)
  }
})

shellScenario(
  'during a recording half a ring holds its buttons',
  async ({ display, desktopColor, startShell, findPage }) => {
    void startShell()
    const wheel = await findPage('wheel')
    await wheel.getByRole('button', { name: 'Open the wheel' }).waitFor()
    await sendTo(wheel, 'wheel', 'recorder-mode')
    // Exact, because a name otherwise matches as a part and without regard to case, so 'Record'
    // would also find 'Pause recording' and 'Stop recording'.
    await wheel.getByRole('menuitem', { name: 'Record', exact: true }).waitFor()
    // The upper half and the hub are there, the lower half is the desktop's.
    await expect
      .poll(() => display.colors([1138, 553], [1040, 660], [1040, 700]))
      .toEqual(['#ffffff', '#ffffff', desktopColor])
    expect(await wheel.locator('.wheel-icon:visible').evaluateAll(turns)).toEqual([0, 0, 0])
    await settled(wheel)
    await display.takePicture('wheel half ring')
    await wheel.getByRole('menuitem', { name: 'Record', exact: true }).click()
    await wheel.getByRole('menuitem', { name: 'Pause recording' }).waitFor()
    await wheel.getByRole('menuitem', { name: 'Stop recording' }).click()
    await press(wheel, 'Close the wheel')
    await expect.poll(() => wheel.getByRole('menuitem').count()).toBe(9)
  },
)

const story = shellScenario.extend('school', ({ task: _ }) => startTestServer())

story(
  'a teacher loses the network: light and panels say so, and all returns by itself',
  async ({ school, openShell, findPage, controls, display }) => {
    const shell = await openShell(school.url)
    const wheel = await findPage('wheel')
    // The light's state is read from its class: no-students after signing in, no-wifi without a
    // network, and offline after signing out, which thus doesn't mean a lost network.
    const light = () => wheel.locator('.login-status').getAttribute('class')
    await press(wheel, 'Open the wheel')
    await wheel.getByRole('menuitem', { name: 'Orvanta' }).click()
    await press(wheel, 'Save')
    await wheel.getByLabel('User name').fill('teacher')
    await wheel.getByRole('textbox', { name: 'Password' }).fill(PASSWORD)
    await press(wheel, 'Sign in')
    await expect.poll(light).toContain('no-students')
    // Orvanta was asked for before anyone was signed in; the sign-in carries that wish on, and the
    // window opens without a second press.
    await expect.poll(() => shell.windows.get('orvanta')).toBeDefined()

    await controls.setOffline(true)
    await expect.poll(light).toContain('no-wifi')
    await wheel.getByRole('menuitem', { name: 'Orvanta' }).click()
    await wheel.getByText('You are offline').waitFor()
    await expect.poll(async () => (await placeOf(wheel))[2]).toBe(350)
    await settled(wheel)
    await display.takePicture('wheel offline')

    await controls.setOffline(false)
    // Nobody presses 'Close the wheel' here, so the offline panel has to give way by itself. The
    // light below shows that the sign-in outlived the loss.
    await wheel.getByRole('menuitem', { name: 'Orvanta' }).waitFor()
    await expect.poll(light).toContain('no-students')
    await wheel.getByRole('menuitem', { name: 'Menu' }).click()
    await wheel.getByText('Maya Lindqvist').waitFor()
    await expect.poll(async () => (await placeOf(wheel))[2]).toBe(350)
    await settled(wheel)
    await display.takePicture('wheel menu signed in')
    await wheel.getByText('Sign out').click()
    await expect.poll(light).toContain('offline')
  },
)

shellScenario('the panels speak German, and nothing is cut', async ({ display, openShell, findPage }) => {
  await openShell('http://localhost:9', 'de-DE')
  const wheel = await findPage('wheel')
  await press(wheel, 'Rad öffnen')
  await wheel.getByRole('menuitem', { name: 'Menü' }).click()
  await wheel.getByText('Einstellungen').click()
  await wheel.getByText('Softwareaktualisierungen').click()
  await wheel.getByRole('heading', { name: 'Softwareaktualisierungen' }).waitFor()
  expect(await cutTexts(wheel)).toEqual([])
  await settled(wheel)
  await display.takePicture('wheel German')
})

shellScenario('in Arabic the panels are mirrored and the wheel is not', async ({ display, openShell, findPage }) => {
  await openShell('http://localhost:9', 'ar-EG')
  const wheel = await findPage('wheel')
  await press(wheel, 'فتح العجلة')
  await settled(wheel)
  const [apps, menu] = await Promise.all(
    ['التطبيقات', 'القائمة'].map((name) => wheel.getByRole('menuitem', { name }).locator('.wheel-icon').boundingBox()),
  )
  expect(apps!.x).toBeLessThan(menu!.x)
  await display.takePicture('wheel Arabic ring')
  await wheel.getByRole('menuitem', { name: 'القائمة' }).click()
  await wheel.getByText('الإعدادات').click()
  const back = wheel.getByRole('button', { name: 'رجوع' })
  // The window is 350 wide, so a back button beyond 250 stands at its right, where an Arabic panel
  // begins.
  await expect.poll(async () => (await back.boundingBox())!.x).toBeGreaterThan(250)
  expect(await cutTexts(wheel)).toEqual([])
  await settled(wheel)
  await display.takePicture('wheel Arabic')
})

/** The wheel's window stands, and what moved in it has come to rest. */
async function settled(wheel: Page): Promise<void> {
  await wheel.locator('.wheel:not(.is-moving)').waitFor({ state: 'attached' })
  await atRest(wheel)
}

/** What would get a press while the window next changes: the teacher doesn't see yet what is under the pointer. */
function pressableWhileMoving(wheel: Page): Promise<string[]> {
  return wheel.evaluate(
    () =>
      new Promise((resolve) => {
        const root = document.querySelector('.wheel')!
        new MutationObserver((_, observer) => {
          // Other class changes are passed over. The first one that brings is-moving is read at
          // once and only once, through computed styles, so a pointer-events inherited from a
          // parent counts too.
          if (!root.matches('.is-moving')) return
          observer.disconnect()
          const elements = Array.from(root.querySelectorAll('button, [role=menuitem]'))
          const pressed = elements.filter((element) => getComputedStyle(element).pointerEvents !== 'none')
          resolve(pressed.map(({ outerHTML }) => outerHTML))
        }).observe(root, { attributeFilter: ['class'] })
      }),
  )
}

const press = (wheel: Page, name: string) => wheel.getByRole('button', { name }).click()

function placeOf(wheel: Page): Promise<number[]> {
  return wheel.evaluate(() => [screenX, screenY, innerWidth, innerHeight])
}

/** By how many degrees each icon is tilted on the screen. */
function turns(icons: Element[]): number[] {
  return icons.map((icon) => {
    let matrix = new DOMMatrix()
    // Walks from the icon to the root, putting each parent's matrix on the left because the outer
    // transform is applied last. A sector turned by 40° that holds an icon turned by -40° comes to
    // 0.
    for (let element: Element | null = icon; element; element = element.parentElement) {
      matrix = new DOMMatrix(getComputedStyle(element).transform).multiply(matrix)
    }
    // The angle follows from a = cos and b = sin. A tiny negative angle rounds to -0, which
    // toEqual tells apart from 0; adding 0 turns it into 0.
    return Math.round((Math.atan2(matrix.b, matrix.a) * 180) / Math.PI) + 0
  })
}

function cutTexts(wheel: Page): Promise<string[]> {
  // Text that needs more width than its box has is cut. One pixel is allowed for rounding: 201 in
  // a box of 200 passes, 202 is reported.
  return wheel.evaluate(() =>
    [...document.querySelectorAll<HTMLElement>('h1, h2, p, label, .shell-row__title')]
      .filter(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth + 1)
      .map(({ textContent }) => textContent),
  )
}

/**
 * Runs inside the page, as turns does, so it can't use anything from this module. Without an
 * aria-label the text counts.
 */
const nameOfFocused = () => document.activeElement?.ariaLabel || document.activeElement?.textContent
