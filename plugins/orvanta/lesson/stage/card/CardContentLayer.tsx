/*
 * Puts text, media, embedded pages, activities and the other listed types on one layer, and leaves
 * the drawing to `renderLayer`.
 */
import type { ReactNode } from 'react'
import { COMPONENT_TYPE as TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { CardComponentLayer } from './CardComponentLayer.tsx'

const ACTIVITIES: string[] = [TYPE.LEARNINGACTIVITY, TYPE.LEARNING_ACTIVITY]

/** The ordinary content of a card, beneath the ink. */
export class CardContentLayer extends CardComponentLayer {
  static override readonly members = [
    TYPE.TEXT,
    TYPE.SHAPE,
    TYPE.VIDEO,
    TYPE.AUDIO,
    TYPE.WEBPAGE,
    TYPE.DOCUMENT,
    TYPE.IMAGE,
    TYPE.FLASH,
    TYPE.WIDGET,
    TYPE.WEB,
    TYPE.EMBEDDABLE,
    TYPE.HTM,
    TYPE.HTML,
    TYPE.SVG,
    ...ACTIVITIES,
    TYPE.GROUP,
    TYPE.THREE_D_MODEL,
    TYPE.SIMULATION,
    TYPE.GRAPH_CALCULATOR,
  ]

  override render(): ReactNode {
    const { interactiveEnable = false } = this.props.settings
    // With interaction off the test matches nothing, and `requestScreenshot` resolves without
    // asking a view; otherwise the last activity is asked.
    return this.renderLayer('content-layer', ({ type }) => interactiveEnable && ACTIVITIES.includes(type))
  }
}
