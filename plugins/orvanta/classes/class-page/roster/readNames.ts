export interface Name {
  firstName: string
  lastName: string
}

/** The students of pasted lines: "Last, First", or else the last word is the last name. A single word leaves that open. */
export function readNames(lines: readonly string[]): Name[] {
  return lines
    .map((line) => line.trim().replace(/\s+/g, ' '))
    .filter(Boolean)
    .map((line) => {
      const comma = line.indexOf(',')
      if (comma >= 0) return { firstName: line.slice(comma + 1).trim(), lastName: line.slice(0, comma).trim() }
      const blank = line.lastIndexOf(' ')
      return blank < 0
        ? { firstName: line, lastName: '' }
        : { firstName: line.slice(0, blank), lastName: line.slice(blank + 1) }
    })
}
