import { compareNames } from '#foundation/locale/compareNames.ts'

export interface Name {
  firstName: string
  lastName: string
}

/** The columns in which the names stand. */
type Places = Record<keyof Name, number>

/** What office lists call the columns, whatever the page's language. */
const TITLES: Record<keyof Name, string[]> = { firstName: ['First name'], lastName: ['Last name', 'Surname', 'Name'] }

/** The running number before a name, as printed lists have it. In a spreadsheet it is a column of its own. */
const NUMBER = /^\s*\d+[.)]?[ \xa0]+(?=\p{L})/u

/** What somebody has noted in brackets behind a name. */
const REMARK = /(\S)\s*\([^()]*\)\s*$/

/** So many names don't stand in the order of the alphabet by chance. */
const ENOUGH_TO_BE_SORTED = 5

/**
 * The students of pasted lines: "Ana Ruiz", "Ruiz, Ana", or the rows of a spreadsheet. Of these only the names count, by
 * their headings, which `titles` has in the page's language, or else by their looks. Some programs put every cell into
 * quotation marks.
 */
export function readNames(pasted: readonly string[], titles?: Name): Name[] {
  const lines = pasted.map((line) => line.replace(NUMBER, '').replace(REMARK, '$1'))
  const separator = lines.some((line) => /\S.*[\t;]/.test(line)) ? /[\t;]/ : /,/
  const rows = lines
    .map((line) => line.trimEnd().replace(/(^|[\t;,] ?)"([^"]*)"(?=$| ?[\t;,])/g, '$1$2'))
    .map((line) => line.split(separator).map((cell) => cell.trim().replace(/\s+/g, ' ')))
    .filter((cells) => cells.some(Boolean))
  const titled = rows.findIndex((cells) => readTitles(cells, titles))
  const heading = titled < 0 && isHeading(rows) ? 0 : titled
  const listed = rows.slice(heading + 1)
  const columns = findNameColumns(listed)
  const places = readTitles(rows[titled] ?? [], titles) ?? guessPlaces(listed, columns, separator.source === ',')
  return listed.flatMap((cells) => {
    if (cells.length === 1 || !places) return readFullName(cells[cells.length === 1 ? 0 : (columns[0] ?? 0)])
    const name = { firstName: cells[places.firstName] ?? '', lastName: cells[places.lastName] ?? '' }
    return name.firstName || name.lastName ? name : []
  })
}

/** "Last, First", or else the last word is the last name. A single word leaves that open. */
function readFullName(name = ''): Name[] {
  if (!name) return []
  const comma = name.indexOf(',')
  if (comma >= 0) return [{ firstName: name.slice(comma + 1).trim(), lastName: name.slice(0, comma).trim() }]
  const blank = name.lastIndexOf(' ')
  return [
    blank < 0
      ? { firstName: name, lastName: '' }
      : { firstName: name.slice(0, blank), lastName: name.slice(blank + 1) },
  ]
}

function readTitles(cells: string[], titles?: Name): Places | undefined {
  const words = (text: string) => `${text.toLowerCase()} `
  const find = (field: keyof Name) => {
    const known = [titles?.[field] ?? '', ...TITLES[field]].filter(Boolean).map(words)
    return cells.findIndex(
      (cell) => cell && known.some((title) => title.startsWith(words(cell)) || words(cell).startsWith(title)),
    )
  }
  const places = { firstName: find('firstName'), lastName: find('lastName') }
  return Math.min(places.firstName, places.lastName) < 0 || places.firstName === places.lastName ? undefined : places
}

/** Numbers and addresses are no names, nor are the letters that tell boys from girls. */
const isName = (cell = '') => /^[^\d@]+$/.test(cell) && !/^[a-z]$/i.test(cell)

/** Headings in another language than the page's mostly have this word, too. A first row that is no heading is a student. */
const isHeading = ([first = []]: string[][]) =>
  first.some((cell) => /(^|\W)e?-?mail(\W|$)/i.test(cell) && !cell.includes('@'))

function findNameColumns(rows: string[][]): number[] {
  const width = Math.max(0, ...rows.map(({ length }) => length))
  return Array.from({ length: width }, (_, place) => place).filter((place) => {
    const cells = rows.flatMap((row) => row[place] || [])
    return cells.filter(isName).length > cells.length / 2
  })
}

/** Lists are mostly sorted by the last name. Nothing when all names stand in one column. */
function guessPlaces(rows: string[][], [one, other]: number[], isLastFirst: boolean): Places | undefined {
  if (one === undefined || other === undefined) return undefined
  const isSorted = (place: number) => {
    const names = rows.flatMap((row) => row[place] || [])
    return (
      names.length >= ENOUGH_TO_BE_SORTED &&
      names.every((name, index) => !index || compareNames(names[index - 1]!, name) <= 0)
    )
  }
  const [byOne, byOther] = [isSorted(one), isSorted(other)]
  return (byOne === byOther ? isLastFirst : byOne)
    ? { lastName: one, firstName: other }
    : { firstName: one, lastName: other }
}
