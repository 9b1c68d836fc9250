export interface Name {
  firstName: string
  lastName: string
}

/**
 * The students of pasted lines: "Last, First", two cells of a spreadsheet, or else the last word is the last name. A single
 * word leaves that open. Some programs put every cell into quotation marks.
 */
export function readNames(lines: readonly string[]): Name[] {
  return lines
    .map((line) => line.trim().replace(/[^\S\t]+/g, ' '))
    .filter(Boolean)
    .map((line) => line.replace(/(^|[\t;,] ?)"([^"]*)"(?=$| ?[\t;,])/g, '$1$2'))
    .map((line) => {
      const comma = line.indexOf(',')
      if (comma >= 0) return { firstName: line.slice(comma + 1).trim(), lastName: line.slice(0, comma).trim() }
      const [first = '', ...others] = line.split(/[\t;]/).map((cell) => cell.trim())
      if (others.length > 0) return { firstName: first, lastName: others.filter(Boolean).join(' ') }
      const blank = line.lastIndexOf(' ')
      return blank < 0
        ? { firstName: line, lastName: '' }
        : { firstName: line.slice(0, blank), lastName: line.slice(blank + 1) }
    })
}
