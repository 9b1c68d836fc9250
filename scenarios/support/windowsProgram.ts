/*
 * Runs as a program of its own that tries the wheel's window handling on real windows and leaves
 * its findings as JSON in the file its first argument names. It opens two editors, one for the
 * slides and one to be dressed as the wheel, then passes the keyboard between them, disturbs their
 * order, place and shape, and lets the wheel look again. The steps depend on their order, as each
 * starts from the windows the one before left.
 */
import { spawn } from 'node:child_process'
import { renameSync, writeFileSync } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'
import { createScreen } from '#host/createScreen.ts'
import { openWindowsCalls } from '#host/main/dressing/WindowsCalls.ts'
import { WindowsPictures } from '#host/main/dressing/WindowsPictures.ts'
import { WindowsWindow } from '#host/main/dressing/WindowsWindow.ts'
import type { Rect } from '#host/types.ts'

const editorProgram = 'notepad.exe'

export interface FoundOnWindows {
  hadKeyboard: boolean
  gaveKeyboardBack: boolean
  isInFront: boolean
  moves: Rect[]
  titles: string[]
  screen: { width: number; height: number; corner: number[] }
}

/** Runs under Windows: an editor's window becomes the wheel, its title bar and rims standing for the browser's. */
async function dressEditor(): Promise<FoundOnWindows> {
  const calls = await openWindowsCalls()
  const pictures = new WindowsPictures(calls)
  const open = async () => {
    const { pid } = spawn(editorProgram, { stdio: 'ignore' })
    // The process number is there at once, its window only later, so the visible windows are
    // searched until one belongs to it.
    return until(() => calls.all().find((id) => calls.processOf(id) === pid && calls.IsWindowVisible(id)))
  }
  const session = { send: async () => ({ result: { value: [10, 40] } }), tell() {} } as never
  const screen = createScreen(() => [{ id: '', bounds: calls.screen(), workArea: calls.workArea(), scaleFactor: 1 }])
  const slides = await open()
  const editor = await open()
  const wheel = new WindowsWindow(calls, editor, session, screen, () => slides)
  const look = { frame: false, alwaysOnTop: true, skipTaskbar: true, focusable: true }
  const shape = [{ circle: [45, 45, 45] as [number, number, number] }]
  wheel.dress({ ...look, shape }, { x: 300, y: 200, width: 90, height: 90 }, true)
  // Windows may refuse to bring a window to the front, so each try asks again. The result is true
  // or `until` throws.
  const hadKeyboard = await until(() => {
    calls.SetForegroundWindow(editor)
    return calls.GetForegroundWindow() === editor
  })
  wheel.blur()
  const gaveKeyboardBack = await until(() => calls.GetForegroundWindow() === slides)

  // The slides come to the front, and the browser moves its window and drops the shape.
  calls.SetWindowPos(slides, 0, 0, 0, 450, 600, 0)
  const moves: Rect[] = []
  // Listening begins only now, so the move made by dressing isn't among those reported.
  wheel.onMoved((place) => moves.push(place))
  calls.SetWindowPos(editor, 0, 400, 300, 100, 130, 0x14)
  calls.SetWindowRgn(editor, 0, true)
  wheel.look()
  // Read after the look, since the wheel has to be back before the slides by then: a smaller index
  // is further in front.
  const order = calls.all()
  const { width, height, pixels } = await pictures.screen()
  return {
    hadKeyboard,
    gaveKeyboardBack,
    isInFront: order.indexOf(editor) < order.indexOf(slides),
    moves,
    titles: (await pictures.windows()).map(({ title }) => title),
    screen: { width, height, corner: [...pixels.subarray(-4)] },
  }
}

/**
 * Looks up to 200 times with 50 ms between, about ten seconds. Zero and an empty string count as
 * not found.
 */
async function until<Value>(look: () => Value | undefined | false): Promise<Value> {
  for (let tries = 0; tries < 200; tries++) {
    const found = look()
    if (found) return found
    await wait(50)
  }
  throw new Error(`Waited in vain for ${look}`)
}

const file = process.argv[2]!
dressEditor()
  .catch((error: Error) => ({ failure: error.stack }))
  .then((result) => {
    // What it prints is lost there.
    writeFileSync(`${file}.part`, JSON.stringify(result))
    // The final name appears only once the content is complete, so whoever waits for the file
    // can't read half of it.
    renameSync(`${file}.part`, file)
  })
