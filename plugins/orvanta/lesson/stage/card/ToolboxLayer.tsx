/*
 * Draws a card's tools and revealers as one layer, and hands getInk to the views below through a
 * context, so that it needn't be passed on as a prop from view to view.
 */
import type { ReactNode } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { InkContext, type InkOfCard } from '../views/CardTool.tsx'
import { CardComponentLayer } from './CardComponentLayer.tsx'

/** Instruments and revealers, which lie above the ink. */
export class ToolboxLayer extends CardComponentLayer<{ getInk: InkOfCard }> {
  static override readonly members = [COMPONENT_TYPE.TOOL, COMPONENT_TYPE.REVEALER]

  override render(): ReactNode {
    return (
      <InkContext value={this.props.getInk}>
        {this.renderLayer('toolbox-layer', ({ blob }) => blob?.toolType === 'calculator')}
      </InkContext>
    )
  }
}
