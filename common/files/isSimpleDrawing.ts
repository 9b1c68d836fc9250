import { isSimpleSvg } from '#foundation/richText/isSimpleSvg.ts'

/** Bytes. No simple drawing is longer, whatever its letters. */
const HEAD = 256 * 1024

/** Whether any browser draws this SVG file at once. */
export function isSimpleDrawing(read: (at: number, length: number) => Buffer): boolean {
  return isSimpleSvg(read(0, HEAD).toString())
}
