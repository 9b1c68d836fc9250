import { type ComponentType, COMPONENT_TYPE as TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { NewComponent } from './Component.ts'
import { holdsRichText } from './holdsRichText.ts'
import { getStoredType } from './storedForm.ts'

/** In pieces: a browser shows so many within seconds. */
export const HEAVIEST_CARD = 20_000

const LETTERS_A_PIECE = 50
const CHARACTERS_OF_OUTLINE_A_PIECE = 10
const CALCULATOR = 2000

/** Whatever isn't named is one piece, as each stroke and shape is. */
const WEIGHTS = new Map<string, number>([
  ...weigh(50, TYPE.AUDIO),
  ...weigh(300, TYPE.VIDEO, TYPE.DOCUMENT, TYPE.TOOL, TYPE.WIDGET, TYPE.WEBPAGE, TYPE.WEB, TYPE.HTM, TYPE.HTML),
  ...weigh(300, TYPE.EMBEDDABLE, TYPE.THREE_D_MODEL, TYPE.SIMULATION, TYPE.GRAPH_CALCULATOR),
  ...weigh(2000, TYPE.LEARNINGACTIVITY, TYPE.LEARNING_ACTIVITY),
])

/** What a card costs the browser that shows it. Of the ink on documents that of one page counts, as only open ones are drawn. */
export function weightOf({ components = [] }: { components?: readonly NewComponent[] }): number {
  const pages = new Map([['', 0]])
  for (const component of components) {
    const { onPage } = component.blob ?? {}
    const page = onPage ? `${onPage.document} ${onPage.page}` : ''
    pages.set(page, (pages.get(page) ?? 0) + weightOfOne(component))
  }
  const [card = 0, ...written] = pages.values()
  return card + written.reduce((most, weight) => Math.max(most, weight), 0)
}

function weightOfOne(component: NewComponent): number {
  const { type, blob = {}, styles = {} } = component
  const own = blob.toolType === 'calculator' ? CALCULATOR : (WEIGHTS.get(getStoredType(type)) ?? 1)
  const outline = [blob.svgPath, blob.primitives, styles.points].filter(Boolean)
  const characters = outline.length > 0 ? JSON.stringify(outline).length : 0
  return own + characters / CHARACTERS_OF_OUTLINE_A_PIECE + (holdsRichText(component) ? weightOfText(blob.content) : 0)
}

function weightOfText(html: unknown): number {
  if (typeof html !== 'string' || html === '') return 0
  const elements = html.match(/<[a-z]/gi)?.length ?? 0
  return elements + html.replace(/<[^<>]*>/g, '').length / LETTERS_A_PIECE
}

function weigh(weight: number, ...types: ComponentType[]): [string, number][] {
  return types.map((type) => [getStoredType(type), weight])
}
