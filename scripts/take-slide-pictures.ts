/*
 * Photographs the running wheel, closed, open and with single sectors hovered, and sets those
 * pictures into a drawn landscape in a second browser. That gives a still for each slide and a row
 * of frames that ImageMagick joins into one animation. The closed hub has to be taken before the
 * wheel is opened, as nothing here closes it again.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { openDisplay } from '../scenarios/support/display.ts'
import { acceptAgreement } from './accept-agreement.mjs'
import ensureBuild from './ensure-build.mjs'
import { findBrowser } from './find-browser.mjs'
import { findWheel } from './find-wheel.ts'
import { root } from './folders.mjs'
import { endPrograms } from './programs.mjs'
import { startSchool, startShell } from './services.mjs'
import { drawnLetters, slides } from './slide-drawings.ts'
import { command } from './steps.mjs'

const media = join(root, 'renderer-process/windows/startup/media')
/**
 * In CSS pixels: the page's scale of 1.5 makes each picture 1200 by 450.
 */
const size = { width: 800, height: 300 }
const ringSize = 250
const hubSize = 90

/** Takes the running wheel into the pictures of the first-run slides. The moving one needs ImageMagick. */
await command(async () => {
  await ensureBuild()
  const data = mkdtempSync(join(tmpdir(), 'orvanta-slides-'))
  const display = await openDisplay()
  const browser = await chromium.launch({ executablePath: findBrowser() })
  try {
    acceptAgreement(data)
    const school = await startSchool({ port: '0', data })
    await startShell(school.told, data, { DISPLAY: display.name, HOST_TEST: '1' })
    const wheel = await findWheel(data)
    const page = await browser.newPage({ viewport: size, deviceScaleFactor: 1.5 })

    const hub = await takeWheel(wheel)
    await wheel.getByRole('button', { name: 'Open the wheel' }).click()
    await wheel.getByRole('menuitem', { name: 'Class' }).waitFor()
    // Moves the pointer to the middle of the ring, so that no sector looks hovered in the
    // animation.
    await wheel.mouse.move(ringSize / 2, ringSize / 2)
    const ring = await takeWheel(wheel)
    // As for whoever has signed in, and so that the small ring shows which sector is meant.
    const looks = '.wheel-icon.dim { color: inherit } .wheel-item-loading { display: none }'
    // Added after the ring's own picture, so it changes the slides but not the animation.
    await wheel.addStyleTag({ content: `${looks} .wheel-menu > li:hover { background: var(--ov-lead-300) }` })
    for (const { name, item, drawing } of slides) {
      await wheel.getByRole('menuitem', { name: item }).hover()
      await compose(page, [{ picture: await takeWheel(wheel), width: 160, x: 700, y: 200 }], drawing)
      await page.screenshot({ path: join(media, `${name}.png`) })
    }

    const frames: string[] = []
    for (const [index, width] of openingAndClosing().entries()) {
      // The closed hub is drawn twice: once cut to a circle, and once showing just a spot of 12
      // pixels' radius at its edge, which reaches past that cut.
      const hubAlone = { picture: hub, width: hubSize, x: 400, y: 150 }
      const partOfRing = { picture: ring, width: ringSize, x: 400, y: 150, clip: `circle(${width / 2}px)` }
      // The sign-in light juts out of the hub.
      await compose(
        page,
        width === hubSize ? [hubAlone, { ...hubAlone, clip: 'circle(12px at 77px 73px)' }] : [partOfRing],
      )
      const path = join(data, `${index}.png`)
      await page.screenshot({ path })
      // Delays are in hundredths of a second: 1.6 seconds for a frame of the closed hub or the
      // whole ring, 0.04 for the widths between. Each stands before its file, as it applies to
      // what is read next.
      frames.push('-delay', width === ringSize || width === hubSize ? '160' : '4', path)
    }
    execFileSync('convert', [
      ...['-loop', '0', ...frames, '-layers', 'optimize', '-colors', '128'],
      join(media, 'slider-wheel-animation-intro.gif'),
    ])
    process.exitCode = 0
  } finally {
    await browser.close()
    await endPrograms()
    await display.end()
    await rm(data, { recursive: true, force: true, maxRetries: 10 })
  }
})

/** The widths of the visible part: the hub, growing to the whole ring, and back. */
function openingAndClosing(): number[] {
  const steps = 10
  // Fast at first, then slowing: step 1 of 10 gives 1 - 0.9 ** 3 = 0.271, so 90 + 160 * 0.271
  // makes 133, and step 5 already gives 230.
  const opening = Array.from({ length: steps + 1 }, (_, step) => {
    const progress = 1 - (1 - step / steps) ** 3
    return Math.round(hubSize + (ringSize - hubSize) * progress)
  })
  // The way back leaves out both ends: the last opening step has just been shown, and the hub
  // comes as the loop starts anew. That makes 11 + 9 = 20 frames.
  return [...opening, ...opening.slice(1, -1).reverse()]
}

/** Three times as fine as on the screen. */
async function takeWheel(wheel: Page): Promise<string> {
  const { width, height } = await wheel.evaluate(() => ({ width: innerWidth, height: innerHeight }))
  const session = await wheel.context().newCDPSession(wheel)
  const clip = { x: 0, y: 0, width, height, scale: 3 }
  const { data } = await session.send('Page.captureScreenshot', { clip, captureBeyondViewport: true })
  return `data:image/png;base64,${data}`
}

/** Round pictures over a quiet desktop, each around its point, beside a drawing. */
async function compose(
  page: Page,
  pictures: Array<{ picture: string; width: number; x: number; y: number; clip?: string }>,
  drawing = '',
): Promise<void> {
  // Each point is the picture's middle: one 160 wide at x 700 starts at 620. Without a clip of its
  // own a picture is cut to a full circle.
  const images = pictures.map(({ picture, width, x, y, clip = 'circle(50%)' }) => {
    const place = `left:${x - width / 2}px;top:${y - width / 2}px;width:${width}px`
    return `<img src="${picture}" style="position:absolute;${place};clip-path:${clip}">`
  })
  await page.setContent(`<style>${drawnLetters}</style><body style="margin:0;overflow:hidden">
    <svg viewBox="0 0 800 300" style="position:absolute;inset:0">
      <rect width="800" height="300" fill="#cfe2e6" /><circle cx="655" cy="75" r="38" fill="#f8e3b4" />
      <path d="M0 170 130 80l90 60L360 50l160 120 120-60 160 90v100H0Z" fill="#8fb4bd" />
      <path d="M0 220q140-70 300-20t500-20v120H0Z" fill="#5f929a" />
      <path d="M0 265q200-50 400-5t400-15v55H0Z" fill="#3f757d" />
      ${drawing}
    </svg>${images.join('')}`)
  // Fonts and pictures may still be loading once the content is set; a screenshot before that
  // could miss them.
  await page.evaluate(() => Promise.all([document.fonts.ready, ...[...document.images].map((image) => image.decode())]))
}
