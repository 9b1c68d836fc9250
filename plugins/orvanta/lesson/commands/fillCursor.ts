import { Color } from '#foundation/utils/Color.ts'
import { iconCursor } from '../stage/ink/iconCursor.ts'

/** The fill tool's cursor: a paint bucket in the colour, which paints where its drop falls. */
export function fillCursor(fillColor: string): string {
  return iconCursor('p-icon-paint-bucket', paintOf(fillColor), 25, 20, 20)
}

function paintOf(text: string): string {
  if (text === 'transparent') return 'rgba(255,0,0,0.1)'
  // Black would vanish in the cursor's own rim.
  const color = new Color(!text || text === '#000000' ? '#bfbfbf' : text)
  color.a = 150
  return color.toRGBAColorFunctionString()
}
