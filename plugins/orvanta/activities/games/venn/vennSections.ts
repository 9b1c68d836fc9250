import { isFilled } from '../../document/checkRows.ts'
import type { BuilderBlob, DatasetCell } from '../../document/LearningActivity.ts'

export const SECTION_NAMES = ['leftCircle', 'rightCircle', 'overlap'] as const

export interface VennSection {
  title: string
  /** Each with its place in the activity's one table. An empty one stands for an empty row between others. */
  items: { cell: DatasetCell; row: number; column: number }[]
}

/** As the blob's `titles` keeps a section. */
interface StoredSection {
  title?: string
  ordinals?: number[]
}

const ITEM_COLUMN = 2

/** Left, right and overlap. Rows that come from another game are shared out by their first cells. */
export function readSections({ titles, content = [] }: BuilderBlob): VennSection[] {
  const stored = SECTION_NAMES.map((_, index): StoredSection => Object(Array.isArray(titles) && titles[index]))
  const sections = stored.map(({ title }): VennSection => ({ title: String(title ?? ''), items: [] }))
  content.forEach(([first = {}, , item = {}], row) => {
    const title = first.text ?? ''
    const isTitled = (section: VennSection) => section.title.trim() === title.trim()
    const listed = sections.find((section, index) => {
      const { ordinals } = stored[index]!
      return Array.isArray(ordinals) && ordinals.includes(row) && (isTitled(section) || !isFilled(first))
    })
    if (listed) listed.items.push({ cell: item, row, column: ITEM_COLUMN })
    else if (isFilled(item)) {
      const isUnused = (section: VennSection) => !section.title && section.items.length === 0
      const section = sections.find(isTitled) ?? sections.find(isUnused) ?? sections[0]!
      section.title ||= title
      section.items.push({ cell: item, row, column: ITEM_COLUMN })
    } else if (isFilled(first)) sections[0]!.items.push({ cell: first, row, column: 0 })
  })
  return sections
}

export function writeSections(sections: { title: string; cells: DatasetCell[] }[]): BuilderBlob {
  const content: DatasetCell[][] = []
  const titles = sections.map(({ title, cells }) => ({
    title,
    ordinals: cells.map((cell) => content.push([isFilled(cell) ? { text: title } : {}, {}, cell]) - 1),
  }))
  return { content, titles }
}
