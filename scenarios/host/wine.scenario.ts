/*
 * Runs a program in Wine against a display painted in one known colour, then checks the program's
 * own report together with the pixels; without the Wine folder it is skipped.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { wineFolder } from '../../scripts/folders.mjs'
import { openDisplay } from '../support/display.ts'
import { startInWine } from '../support/startInWine.ts'

test.skipIf(!existsSync(wineFolder))(
  'on Windows the wheel is round, stays in front, and gives the keyboard back',
  async ({ onTestFinished }) => {
    const display = await openDisplay()
    onTestFinished(display.end)
    display.paint('#3f757d')
    const program = await startInWine(display.name, 'windowsProgram.ts')
    onTestFinished(program.end)
    expect(await program.result).toMatchObject({
      hadKeyboard: true,
      gaveKeyboardBack: true,
      isInFront: true,
      moves: [{ x: 405, y: 335, width: 90, height: 90 }],
      titles: ['Untitled - Notepad'],
      screen: { width: 1280, height: 800 },
    })
    // A point of the circle, and beside it the corner that is cut off.
    const colors = () => display.colors([485, 380], [492, 338])
    // The wheel's centre is (450, 380) and its radius 45. The first point lies 35 from the centre,
    // so it is covered; the second lies about 59 away, so the background shows.
    await expect.poll(colors).toEqual([expect.not.stringMatching('#3f757d'), '#3f757d'])
    await display.takePicture('wheel on Windows')
  },
)
