import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component, DocumentPage } from '../../model/Component.ts'
import { isEraser } from '../../model/isEraser.ts'
import { boundingBox, boxHolds } from '../controls/boundingBox.ts'
import type { StrokeComponent } from './Brush.ts'
import type { Stroke } from './strokes.ts'

const isDocument = ({ type }: Component) => type === COMPONENT_TYPE.DOCUMENT

/** Which page each document of a card shows. Who doesn't present the card turns them for themselves. */
export class OpenPages {
  /** By the card's id, for the tools beside it and for Undo. */
  static readonly ofCards = new Map<string, OpenPages>()

  private readonly turned = new Map<string, { openPage?: number; page: number }>()
  /** The documents are drawn again when it changes. */
  turns = 0

  /** Those that a card shows on the stage, or will begin with. */
  static of(cardId: string): OpenPages {
    const pages = OpenPages.ofCards.get(cardId) ?? new OpenPages()
    OpenPages.ofCards.set(cardId, pages)
    return pages
  }

  turn({ id, blob: { openPage } }: Component, page: number): void {
    this.turned.set(id, { openPage, page })
    this.turns++
  }

  /** The lesson has the last word, once it has another page than when this one was turned to. */
  find({ id, blob: { openPage } }: Component): number {
    const turned = this.turned.get(id)
    if (turned && turned.openPage !== openPage) this.turned.delete(id)
    return this.turned.get(id)?.page ?? openPage ?? 1
  }
}

/** The components without the ink on other pages than the open ones. That of a document which has gone stays. */
export function onOpenPages(components: readonly Component[], pages = new OpenPages()): Component[] {
  const open = new Map(components.filter(isDocument).map((one) => [one.id, pages.find(one)]))
  return components.filter(({ blob }) => {
    const page = open.get(blob?.onPage?.document ?? '')
    return page === undefined || page === blob.onPage?.page
  })
}

/** What can be cleared of the seen: an eraser's stroke stays while ink on another page would come back without it. */
export function clearedOnOpenPages(components: readonly Component[], pages?: OpenPages): Component[] {
  const seen = new Set(onOpenPages(components, pages))
  const others = components.filter((one) => !seen.has(one)).map(({ blob }) => blob.onPage)
  return [...seen].filter((one) => !isEraser(one) || !others.some(workOf(one)))
}

/** The stroke, which belongs to the open page of the document under it. An eraser works on all that is seen. */
export function writeOnPage(
  stroke: StrokeComponent,
  components: readonly Component[],
  pages: OpenPages,
): StrokeComponent {
  const documents = components.filter(isDocument).sort((one, other) => (other.ordinal ?? 0) - (one.ordinal ?? 0))
  if (documents.length === 0) return stroke
  const openPageOf = (one: Component): DocumentPage => ({ document: one.id, page: pages.find(one) })
  if (isEraser(stroke)) return { ...stroke, blob: { ...stroke.blob, erasedPages: documents.map(openPageOf) } }
  const { left, top, width, height } = stroke.styles
  const middle = { x: left + width / 2, y: top + height / 2 }
  const under = documents.find((one) => boxHolds(boundingBox(one), middle))
  return under ? { ...stroke, blob: { ...stroke.blob, onPage: openPageOf(under) } } : stroke
}

/** How many strokes there are up to the last eraser that has spared some before it, as another page was open. */
export function countSpared(strokes: readonly Stroke[]): number {
  const pages = new Map<string, DocumentPage>()
  let count = 0
  for (const [at, stroke] of strokes.entries()) {
    const { onPage } = stroke.blob ?? {}
    if (onPage) pages.set(nameOf(onPage), onPage)
    else if (isEraser(stroke) && ![...pages.values()].every(workOf(stroke))) count = at + 1
  }
  return count
}

/** The ink of every page apart, and what belongs to none, each with the erasers that have worked on it. */
export function sheetsOf(strokes: readonly Stroke[]): Stroke[][] {
  // Erasers alone need no sheet. Beside a document there often is no ink, but every eraser would have worked there.
  const ink = strokes.filter((one) => !isEraser(one))
  const pages = new Map(ink.map(({ blob }) => [nameOf(blob?.onPage), blob?.onPage]))
  const hasWorked = new Map(strokes.filter(isEraser).map((one) => [one, workOf(one)]))
  return [...pages].map(([name, page]) =>
    strokes.filter((one) => hasWorked.get(one)?.(page) ?? nameOf(one.blob?.onPage) === name),
  )
}

const nameOf = (page?: DocumentPage) => (page ? `${page.document} ${page.page}` : '')

/** Tells on which pages an eraser has worked. Those of before a document came, and of older lessons, have on everything. */
function workOf({ blob }: Stroke): (page?: DocumentPage) => boolean {
  const open = new Map(blob?.erasedPages?.map(({ document, page }) => [document, page]))
  return (page) => !page || !open.has(page.document) || open.get(page.document) === page.page
}
