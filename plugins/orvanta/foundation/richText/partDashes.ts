/** In styles. A table may also have the lines of what is around it; pasted ones often have its letters alone. */
const DASHED = /(?:^|;)\s*border(?:-style)?\s*:[^;]*(?:dashed|dotted|inherit)/i

/**
 * Lines that cells share are drawn dash by dash, also where nobody sees them: a short text with a table of a thousand screens'
 * width would stop the page. Those of each cell's own aren't, so there the former of two neighbours has the line between them.
 */
export function partDashes(text: Element): void {
  for (const table of text.querySelectorAll('table')) {
    const isParted = table.style.borderCollapse === 'separate'
    if (!isParted && [table, ...table.querySelectorAll('[style*="border" i]')].some(isDashed)) partCells(table)
  }
}

const isDashed = (element: Element) => DASHED.test(element.getAttribute('style') ?? '')

function partCells(table: HTMLTableElement): void {
  const rows = Array.from(table.rows, ({ cells }) => [...cells])
  table.style.borderCollapse = 'separate'
  table.style.borderSpacing = '0'
  const first = rows[0]?.[0]
  if (first && hasLine(first) && !(widthOfLine(table) > widthOfLine(first))) table.style.borderWidth = '0'
  /** Rows that a cell of the first column goes on through. */
  let reach = 0
  for (const [index, row] of rows.entries()) {
    const hasLineAbove = index > 0 && rows[index - 1]!.every(hasLine)
    for (const [place, cell] of row.entries()) {
      const before = row[place - 1]
      if (before ? hasLine(before) : reach > index) cell.style.borderInlineStartWidth = '0'
      if (hasLineAbove) cell.style.borderBlockStartWidth = '0'
    }
    if (reach <= index) reach = index + (row[0]?.rowSpan ?? 1)
  }
}

const widthOfLine = ({ style }: HTMLElement) => Number.parseFloat(style.borderWidth || '1')
const hasLine = ({ style }: HTMLElement) => !/\b(?:none|hidden)\b|^0/.test(`${style.borderWidth} ${style.borderStyle}`)
