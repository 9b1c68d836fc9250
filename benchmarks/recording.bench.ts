/*
 * Compares the processor seconds of two recordings of the same moving screen, one through the
 * program's Recorder and one by a small page that keeps nothing. Both hand their preparation to
 * the same measuring function, which starts the recording, lets it run for a fixed time and reads
 * the use of this process and of the recording browser. The browser's share comes from /proc, so
 * this needs Linux. Each side closes its recorder before the next turn, or the browsers of both
 * would be counted together.
 */
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { setApplication } from '#common/shell/application.ts'
import type { Messages, WindowEvents } from '#common/shell/messages.ts'
import { createHost } from '#host/main/index.ts'
import { CaptureStore } from '#main-process/services/captures/CaptureStore.ts'
import { Recorder } from '#main-process/services/recorder/Recorder.ts'
import type { Shell } from '#main-process/shell.ts'
import { Desk } from '#main-process/windows/Desk.ts'
import { openDisplay } from '../scenarios/support/display.ts'
import { openOtherProgram } from '../scenarios/support/otherProgram.ts'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'

/**
 * The processor time of a recording of the whole screen into a file, the main process included, beside the same browser
 * recording by a page that lets its data go.
 */

const ROUNDS = 3
const SECONDS = 12
const MOST = 1.2
const size = { width: 1920, height: 1080 }

const folder = mkdtempSync(join(tmpdir(), 'recording-'))
const display = await openDisplay(size)
process.env.DISPLAY = display.name
/**
 * Something has to move all the time, since a still screen would give the encoders little to do.
 */
const moving = await openOtherProgram(
  display,
  `<title>Moving</title><body><style>b { position: fixed; width: 300px; height: 300px; background: #c03020;
    animation: move 3s linear infinite alternate } @keyframes move { to { transform: translate(1200px, 500px) } }</style><b>`,
  { width: 1800, height: 950 },
)
const host = createHost<Messages, WindowEvents>({ appFolder: buildFolder, dataFolder: folder, version: '1.0.0' })
setApplication({ info: host.app.info, windows: host.windows })
const screen = { id: 'screen', name: 'Screen', kind: 'screen' as const, thumbnail: '' }

try {
  const times = await inTurns(ROUNDS, { ours: recordOurWay, bare: recordBare })
  const [ours, bare] = [median(times.ours), median(times.bare)]
  report(`recording ${size.width}x${size.height} for ${SECONDS} s`, { ours, bare }, MOST, 's')
} finally {
  await moving.end()
  await display.end()
  await rm(folder, { recursive: true, force: true, maxRetries: 10 })
}

async function recordOurWay(): Promise<number> {
  // Only the recorder's own needs: no window is open.
  const shell = {
    app: host.app,
    capture: host.capture,
    system: { notify: () => {} },
    windows: {
      get: () => undefined,
      screen: { displays: () => [{ bounds: { x: 0, y: 0, ...size }, scaleFactor: 1 }] },
    },
  } as unknown as Shell
  // The cast above hides what the small shell lacks: if Recorder, CaptureStore or Desk comes to
  // use more of it, that shows only when this runs.
  const recorder = new Recorder(shell, new CaptureStore(host.app.info, new Desk(shell)))
  const used = await processorTime(async () => {
    await recorder.record(screen, false)
    return () => recorder.start()
  })
  // Comes after the measurement, so that finishing the recording isn't counted.
  await recorder.end()
  return used
}

async function recordBare(): Promise<number> {
  const file = join(folder, 'bare.html')
  writeFileSync(
    file,
    `<!doctype html><script>
      recorder = {
        async record(width, height) {
          this.stream = await navigator.mediaDevices.getDisplayMedia({ video: { width: { max: width }, height: { max: height } } })
        },
        start: () => new MediaRecorder(recorder.stream, { mimeType: 'video/webm;codecs=h264' }).start(5000),
      }
    </script>`,
  )
  // The page's script makes recorder a global, whose record and start are called by name below.
  const page = await host.capture.openRecorder(pathToFileURL(file).href, screen)
  const used = await processorTime(async () => {
    await page.call('record', size.width, size.height)
    return () => page.call('start')
  })
  await page.close()
  return used
}

/** What this process and the browser that records use while it runs, in seconds. */
async function processorTime(prepare: () => Promise<() => unknown>): Promise<number> {
  // Preparing gives back the function that starts the recording, so opening the browser and
  // getting the stream stay out of the count.
  const start = await prepare()
  const before = [ownTime(), recorderTime()]
  await start()
  await pause(SECONDS * 1000)
  // If this process goes from 2 to 3 seconds and the browser from 5 to 9, the result is 5.
  return ownTime() - before[0]! + recorderTime() - before[1]!
}

function ownTime(): number {
  // Both are in microseconds.
  const { user, system } = process.cpuUsage()
  return (user + system) / 1e6
}

/** All processes of the browser whose profile is the recorder's. */
function recorderTime(): number {
  const processes = readdirSync('/proc')
    .filter((name) => /^\d+$/.test(name))
    .flatMap((id) => {
      // A process may end between the listing and the reading; it is then left out.
      try {
        // After the name in brackets: state, parent, …; the 12th and 13th are the ticks used, of which a second has 100.
        const fields = readFileSync(`/proc/${id}/stat`, 'utf8').split(') ')[1]!.split(' ')
        const isRecorder = readFileSync(`/proc/${id}/cmdline`, 'utf8').includes('orvanta-recorder-')
        // The fields count from 0 here, so 11 and 12 are the 12th and 13th: 150 and 50 ticks make
        // 2 seconds.
        return [{ id, parent: fields[1], time: (Number(fields[11]) + Number(fields[12])) / 100, isRecorder }]
      } catch {
        return []
      }
    })
  // Only browsers that this very process has started count as roots, not those of another run on
  // the same machine.
  const own = new Set(
    processes.filter(({ isRecorder, parent }) => isRecorder && parent === `${process.pid}`).map(({ id }) => id),
  )
  // Goes over the list until nothing is added, as a child may be listed before its parent. With
  // root 900, if 950 comes before its parent 1200, the first pass adds 1200, the second 950, and
  // the third ends it. Without a root it doesn't run, and the sum is 0.
  for (let size = 0; size !== own.size; ) {
    size = own.size
    for (const { id, parent } of processes) if (own.has(parent!)) own.add(id)
  }
  return processes.filter(({ id }) => own.has(id)).reduce((sum, { time }) => sum + time, 0)
}
