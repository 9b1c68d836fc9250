import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import type { Component } from '../../model/Component.ts'
import { boundingBox, boxHolds } from '../controls/boundingBox.ts'
import type { StrokeComponent } from './Brush.ts'

const isDocument = ({ type }: Component) => type === COMPONENT_TYPE.DOCUMENT

/** Which page each document of a card shows. Who doesn't present the card turns them for themselves. */
export class OpenPages {
  private readonly turned = new Map<string, { openPage?: number; page: number }>()

  turn({ id, blob: { openPage } }: Component, page: number): void {
    this.turned.set(id, { openPage, page })
  }

  /** The lesson has the last word, once it has another page than when this one was turned to. */
  find({ id, blob: { openPage } }: Component): number {
    const turned = this.turned.get(id)
    return turned && turned.openPage === openPage ? turned.page : (openPage ?? 1)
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

/** The strokes, of which those on a document belong to its open page. */
export function writeOnPages(
  strokes: readonly StrokeComponent[],
  components: readonly Component[],
  pages: OpenPages,
): StrokeComponent[] {
  const documents = components.filter(isDocument).sort((one, other) => (other.ordinal ?? 0) - (one.ordinal ?? 0))
  return strokes.map((stroke) => {
    const { left, top, width, height } = stroke.styles
    const middle = { x: left + width / 2, y: top + height / 2 }
    const under = documents.find((one) => boxHolds(boundingBox(one), middle))
    if (!under) return stroke
    return { ...stroke, blob: { ...stroke.blob, onPage: { document: under.id, page: pages.find(under) } } }
  })
}
