import { symlink, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { WheelWindow } from '#common/shell/wheel/WheelWindow.ts'
import { bundleScript } from '../scenarios/support/bundleScript.ts'
import { loaded } from '../scenarios/support/loaded.ts'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median } from './support/compare.ts'
import { startHost } from './support/startHost.ts'

/**
 * From the press on the wheel's hub to its whole ring on the screen, beside a window with nothing but a colour that
 * changes its size and place alike. The wheel may take three frames more.
 */

const ROUNDS = 15
const MOST_FRAMES = 3
const FRAME = 1000 / 60
const DESKTOP = '#3f757d'
const BARE = '#204080'

const { folder, display, host, end } = await startHost({ width: 800, height: 600 })
display.paint(DESKTOP)

try {
  await symlink(join(buildFolder, 'renderer-process'), join(folder, 'renderer-process'))
  const wheel = await WheelWindow.init(host, '')
  await loaded(wheel.page)
  WheelWindow.show(host.windows, { x: 500, y: 300 })

  await writeFile(join(folder, 'page.js'), await bundleScript('hostPage.ts'))
  await writeFile(
    join(folder, 'bare.html'),
    `<!doctype html><body style="margin:0;background:${BARE}"><script src="page.js"></script><script>
      let isOpen = false
      addEventListener('click', () => {
        isOpen = !isOpen
        const [by, size] = isOpen ? [-80, 250] : [80, 90]
        const { x, y } = host.windows.get('bare').getBounds()
        host.windows.get('bare').setBounds({ x: x + by, y: y + by, width: size, height: size })
      })
    </script>`,
  )
  const bare = await host.windows.open('bare', pathToFileURL(join(folder, 'bare.html')).href, {
    kind: 'shell',
    x: 150,
    y: 300,
    width: 90,
    height: 90,
    alwaysOnTop: true,
  })
  await loaded(bare.page)
  await pause(3000)

  // The gear on the ring's right, and the far corner of the bare window.
  const times = await inTurns(ROUNDS, {
    wheel: () => timeOpening([545, 345], [636, 345], (color) => !['#ffffff', DESKTOP].includes(color)),
    bare: () => timeOpening([195, 345], [315, 465], (color) => color === BARE),
  })
  const [ours, peer] = [undisturbed(times.wheel), undisturbed(times.bare)]
  const frames = (ours - peer) / FRAME
  console.log(
    `wheel: ${ours.toFixed(0)} ms, bare ${peer.toFixed(0)} ms: ${frames.toFixed(1)} frames more, at most ${MOST_FRAMES}`,
  )
  if (!(frames <= MOST_FRAMES)) process.exitCode = 1
} finally {
  await end()
}

/** The middle of the quicker half: other programs on the machine make a time longer, never shorter. */
function undisturbed(values: number[]): number {
  return median(values.toSorted((a, b) => a - b).slice(0, Math.ceil(values.length / 2)))
}

/** Opens and closes again; gives the time that the opening took. */
async function timeOpening(
  hub: [number, number],
  place: [number, number],
  isDrawn: (color: string) => boolean,
): Promise<number> {
  const start = performance.now()
  display.click(...hub)
  while (!isDrawn((await display.colors(place))[0]!)) await pause(1)
  const time = performance.now() - start
  await pause(700)
  display.click(...hub)
  await pause(700)
  return time
}
