import type { Size } from '#foundation/utils/geometry.ts'

export interface TextLook {
  text: string
  size: number
  /** Without it the text stands in one line. */
  wrapWidth?: number
  /** A word that is longer than a line sticks out instead of being broken. */
  keepsWords?: boolean
}

/** In font sizes. It leaves room for the marks above and below Thai letters. */
export const LINE_HEIGHT = 1.3

let ruler: HTMLElement | undefined

/** The room that a text takes, in the stage's own pixels: it is laid out apart from the stage, which may be scaled. */
export function measureText(look: TextLook): Size {
  const element = layOut(look)
  const range = document.createRange()
  range.selectNodeContents(element)
  return { width: Math.ceil(range.getBoundingClientRect().width), height: element.offsetHeight }
}

/** The lines into which the browser breaks a text, and how it would draw them. */
export function breakLines(look: TextLook): { lines: string[]; font: string; direction: CanvasDirection } {
  const element = layOut(look)
  const { top } = element.getBoundingClientRect()
  const range = document.createRange()
  const lines: string[] = []
  for (const { segment, index } of new Intl.Segmenter().segment(look.text)) {
    range.setStart(element.firstChild!, index)
    range.setEnd(element.firstChild!, index + segment.length)
    const box = [...range.getClientRects()].at(-1)
    const line = box ? Math.floor((box.top + box.height / 2 - top) / (look.size * LINE_HEIGHT)) : lines.length - 1
    lines[line] = (lines[line] ?? '') + segment
  }
  const { fontWeight, fontFamily, direction } = getComputedStyle(element)
  return {
    lines: Array.from(lines, (line = '') => line.trim()),
    font: `${fontWeight} ${look.size}px ${fontFamily}`,
    direction: direction as CanvasDirection,
  }
}

/** Fonts come script by script as they are needed, and a text measured before that would not fit afterwards. */
export async function loadFontsFor(text: string): Promise<void> {
  const { font } = breakLines({ text: '', size: 16 })
  // Without its font a text is measured and shown in the next one.
  await document.fonts?.load(font, text).catch(() => undefined)
}

function layOut({ text, size, wrapWidth, keepsWords }: TextLook): HTMLElement {
  if (!ruler?.isConnected) {
    const holder = Object.assign(document.createElement('div'), { className: 'ov-game-ruler' })
    ruler = Object.assign(document.createElement('div'), { className: 'ov-game-text', dir: 'auto' })
    document.body.appendChild(holder).append(ruler)
  }
  ruler.textContent = text
  Object.assign(ruler.style, {
    fontSize: `${size}px`,
    lineHeight: `${size * LINE_HEIGHT}px`,
    width: wrapWidth === undefined ? 'max-content' : `${wrapWidth}px`,
    whiteSpace: wrapWidth === undefined ? 'pre' : '',
    overflowWrap: keepsWords ? 'normal' : '',
  })
  return ruler
}
