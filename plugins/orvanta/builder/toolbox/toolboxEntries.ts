/*
 * Defines the tools of the toolbox and how each is fitted to a card. Every entry is a tool class
 * that carries its registration in `config`, from where the registry reads it. Measuring tools and
 * the calculator name a runtime and only adjust the finished component in `overrideComponent`,
 * while the two covers make theirs in `createRevealer`. The texts are read while this module
 * loads, so `lang` must be filled before the first import.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import { TOOL_NAME } from '#lesson/commands/LESSON_EVENT_TABLES.ts'
import type { Component, ComponentStyles, NewComponent } from '#lesson/model/Component.ts'
import { getCardSize } from '#lesson/model/cardSizes.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { defineTool } from '../bar/base/defineTool.ts'
import { ToolboxToolItem } from '../bar/base/ToolboxToolItem.ts'
import type { BarFacts, ToolButtonProps } from '../bar/base/ToolItem.tsx'
import { hasNoCardToEdit } from '../bar/card/Selector.ts'

/** A new component, or a changed copy of one that the card holds. */
export type MadeComponent =
  { component: NewComponent; currentComponent?: undefined } | { component: Component; currentComponent: Component }

/**
 * What the registry needs to make a component. It goes by `createComponent` if there is one, and
 * otherwise needs a `path` that leads to a known runtime.
 */
export interface ToolboxRegistration {
  id: string
  /** Names the runtime of a tool component. */
  path?: string
  styles?: ComponentStyles
  mode?: 'revealer' | 'spotlight'
  fill?: string
  builderOnly?: boolean
  name?: string
  /**
   * Makes the whole component and may answer with a changed copy of one that is on the card, which
   * `overrideComponent` cannot.
   */
  createComponent?(tool: Pick<ToolboxRegistration, 'mode' | 'fill'>, card: Card): MadeComponent
  overrideComponent?(component: NewComponent, card: Card): NewComponent
  Component?: typeof ToolboxEntry
}

/**
 * The registry puts the same prefix before the names of the runtimes, so paths must be built with
 * it to be found.
 */
export const RUNTIME_PATH = 'ui-tools/toolbox/runtime/'

export class ToolboxEntry extends ToolboxToolItem<ToolboxRegistration> {}

const { tools } = lang

/**
 * `shown` decides by the facts of the bar whether the tool is there. Without it the entry sets no
 * condition of its own.
 */
const entry = (text: string, iconCls: string, config: ToolboxRegistration, shown?: (facts: BarFacts) => boolean) =>
  defineTool(ToolboxEntry, config.id, { text, iconCls, config }, shown)

/** It lies in the card's middle. */
const instrument = (id: string, runtime: string, width: number, height: number): ToolboxRegistration => ({
  id,
  path: RUNTIME_PATH + runtime,
  styles: { width, height },
  overrideComponent(component, card) {
    const size = getCardSize(card)
    const middle = { left: (size.width - width) / 2, top: (size.height - height) / 2 }
    // The component's own styles come last, so a left or top given there beats the middle. A
    // protractor of 320 by 320 on a card of 1280 by 720 gets left 480 and top 200.
    return { ...component, styles: { ...middle, ...component.styles } }
  },
})

class Calculator extends entry(tools.calculator.name, 'p-icon-line-chart', {
  id: 'calculator',
  path: `${RUNTIME_PATH}Calculator`,
  styles: { top: 0, left: 0, width: 800, height: 600 },
  // The card's size is spread last and so replaces the 800 by 600 above.
  overrideComponent: (component, card) => ({ ...component, styles: { ...component.styles, ...getCardSize(card) } }),
}) {
  /** It takes a whole card. */
  override getButtonProps(): ToolButtonProps {
    return { disabled: hasNoCardToEdit(this.props) || Boolean(this.props.selectedCard?.components.length) }
  }
}

/**
 * What both covers share. `createRevealer` stands further down, but function declarations are
 * hoisted, so it can be named here.
 */
const cover = { fill: '#000', createComponent: createRevealer }

/**
 * The registry keeps this order, so it is also the order of the menu. Widgets have neither a path
 * nor a `createComponent`, so their choice must be caught before it gets to `make`.
 */
export const TOOLBOX_ENTRIES: (typeof ToolboxEntry)[] = [
  entry(tools.protractor.name, 'p-icon-tool-protractor', instrument('protractor', 'Protractor', 320, 320)),
  entry(tools.ruler.name, 'p-icon-tool-ruler', instrument('ruler', 'Ruler', 600, 80)),
  entry(tools.compass.name, 'p-icon-tool-compass', instrument('compass', 'Compass', 150, 220)),
  entry(tools.setSquare.name, 'p-icon-tool-set-square', instrument('setSquare', 'SetSquare', 300, 300)),
  Calculator,
  entry(tools.revealer.name, 'p-icon-toolbar-revealer', {
    ...cover,
    id: 'revealer',
    mode: 'revealer',
    builderOnly: true,
  }),
  entry(tools.spotlight.name, 'p-icon-toolbar-spotlight', { ...cover, id: 'revealer-spotlight', mode: 'spotlight' }),
  entry(
    tools.widgets.name,
    'p-icon-gears',
    { id: TOOL_NAME.WIDGETS, name: 'widgets', builderOnly: true },
    ({ isLocalApp, isPresenter }) => !isLocalApp && !isPresenter,
  ),
]

export const findRevealer = (card?: Card) => card?.components.find(({ type }) => type === COMPONENT_TYPE.REVEALER)

/** A finger's width, below which nobody can pull a cover back. */
const REACH = 44

function isOutOfReach({ styles }: Component, { width, height }: { width: number; height: number }): boolean {
  // A missing or unreadable position counts as 0, that is, as in reach.
  const [left, top] = [Number(styles.left) || 0, Number(styles.top) || 0]
  // On a card of 1280 by 720 a left of 1236 is still in reach and 1237 is not. The same goes for
  // covers pulled to the left or upwards, since the sign is dropped.
  return Math.abs(left) > width - REACH || Math.abs(top) > height - REACH
}

/** A card has one cover at most: revealer and spotlight are two modes of it. */
function createRevealer({ mode, fill }: Pick<ToolboxRegistration, 'mode' | 'fill'>, card: Card): MadeComponent {
  const current = findRevealer(card)
  if (current) {
    // A spotlight covers the card, wherever the revealer had been pulled to.
    const isLost = isOutOfReach(current, getCardSize(card))
    // A revealer that is still in reach stays where it is, and size, colour and the other settings
    // are kept in either case.
    const styles = { ...current.styles, ...((mode === 'spotlight' || isLost) && { top: 0, left: 0 }) }
    return { component: { ...current, styles, blob: { ...current.blob, mode } }, currentComponent: current }
  }
  const { width, height } = getCardSize(card)
  // The spotlight's values are set for a revealer too, because a later switch changes only the
  // mode and relies on finding them here.
  const blob = { mode, color: fill, spotlightRadius: 64, spotlightX: width / 2, spotlightY: height / 2 }
  return { component: { type: COMPONENT_TYPE.REVEALER, blob, styles: { top: 0, left: 0, width, height } } }
}
