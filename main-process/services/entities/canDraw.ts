import { join } from 'node:path'
import { FileSystemUtils } from '#common/files/FileSystemUtils.ts'
import { isSimpleDrawing } from '#common/files/isSimpleDrawing.ts'
import { logService } from '#common/LogService.ts'
import { Turns } from '#host/Turns.ts'
import { drawInTime } from './drawInTime.ts'

/** A lesson may name many, and each takes a program of its own. */
const turns = new Turns()

/** Whether a browser draws an SVG picture in time. */
export async function canDraw(drawing: Buffer): Promise<boolean> {
  if (isSimpleDrawing((at, length) => drawing.subarray(at, at + length))) return true
  return turns
    .take(() => isDrawn(drawing))
    .catch((error) => {
      logService.error('canDraw', error)
      return true
    })
}

async function isDrawn(drawing: Buffer): Promise<boolean> {
  const folder = await FileSystemUtils.createTempDirectory()
  try {
    const path = join(folder, 'drawing.svg')
    await FileSystemUtils.writeFile(path, drawing)
    return (await drawInTime([{ path, size: drawing.length }])).length === 0
  } finally {
    await FileSystemUtils.removeDirectory(folder)
  }
}
