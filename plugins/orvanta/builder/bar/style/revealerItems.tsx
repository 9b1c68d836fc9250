/*
 * Defines the bar items for revealers. Their settings lie in the component's `blob` and not in its
 * styles, so they use neither `changeStyles` nor the last used look. What is shown comes from the
 * first selected component through `firstBlob`, and changes go to the whole selection through
 * `changeBlobs`.
 */
import type { ReactNode } from 'react'
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { ComponentBlob } from '#lesson/model/Component.ts'
import { DropdownToolItem } from '../base/DropdownToolItem.tsx'
import { defineTool } from '../base/defineTool.ts'
import { DropdownSection, ToolChoices } from '../base/dropdownParts.tsx'
import { ToolItem, type ToolItemProps } from '../base/ToolItem.tsx'
import { shapeChoices } from '../shapes/ShapePicture.tsx'
import { SPOTLIGHT_SHAPES } from '../shapes/shapeLists.ts'
import { ComponentFill } from './ComponentFill.tsx'
import { ofType, whenAll } from './restyle.ts'

const { component: texts } = lang.tools
const isRevealer = ofType(COMPONENT_TYPE.REVEALER)
const forRevealers = whenAll(isRevealer)
/**
 * One revealer in another mode is enough to hide the items for shape and flip.
 */
const forSpotlights = whenAll((component) => isRevealer(component) && component.blob.mode === 'spotlight')

export class ComponentRevealerMode extends defineTool(
  ToolItem,
  'ComponentRevealerMode',
  { text: texts.toggleMode },
  forRevealers,
) {
  /**
   * The icon stands for the mode that the first component has now, not for the one a click leads
   * to.
   */
  override getIconCls(): string {
    return firstBlob(this.props).mode === 'spotlight' ? 'p-icon-toolbar-spotlight' : 'p-icon-toolbar-revealer'
  }

  /**
   * Each component switches from its own mode, so a mixed selection stays mixed: spotlight and
   * revealer become revealer and spotlight. A missing mode becomes "spotlight".
   */
  override handleButtonDidClick(): void {
    changeBlobs(this.props, ({ mode }) => ({ mode: mode === 'spotlight' ? 'revealer' : 'spotlight' }))
  }
}

export class ComponentRevealerFill extends defineTool(
  ComponentFill,
  'ComponentRevealerFill',
  { hideTransparency: true },
  forRevealers,
) {
  override calculateColorValue(): string {
    return firstBlob(this.props).color || 'transparent'
  }

  /**
   * Replaces the inherited handler completely, so the fill of new shapes isn't touched.
   */
  override handleColorPaletteDidClick(color: string): void {
    changeBlobs(this.props, () => ({ color }))
  }
}

export class ComponentRevealerShape extends defineTool(
  DropdownToolItem,
  'ComponentRevealerShape',
  { iconCls: 'p-icon-shapes', text: lang.tools.shapes, dropdownWrapperCls: 'shapes-dropdown' },
  forSpotlights,
) {
  /**
   * A spotlight without a shape is shown as a circle, but nothing is written to its blob until a
   * choice is made.
   */
  override renderDropdownContent(): ReactNode {
    return (
      <DropdownSection title={this.props.text}>
        <ToolChoices<string>
          className="shape-library"
          choices={shapeChoices(SPOTLIGHT_SHAPES)}
          chosen={firstBlob(this.props).shape ?? 'circle'}
          onChoose={(shape) => changeBlobs(this.props, () => ({ shape }))}
        />
      </DropdownSection>
    )
  }
}

export class ComponentRevealerFillFlip extends defineTool(
  ToolItem,
  'ComponentRevealerFillFlip',
  { text: texts.toggleFill },
  forSpotlights,
) {
  override getIconCls(): string {
    return firstBlob(this.props).colorFlip ? 'p-icon-shape-ellipse-filled' : 'p-icon-shape-ellipse-outline'
  }

  /**
   * A missing `colorFlip` counts as false, so the first click sets it to true.
   */
  override handleButtonDidClick(): void {
    changeBlobs(this.props, ({ colorFlip }) => ({ colorFlip: !colorFlip }))
  }
}

const firstBlob = ({ selectedComponents }: ToolItemProps): ComponentBlob => selectedComponents?.[0]?.blob ?? {}

function changeBlobs(
  { selectedComponents = [], onComponentChange }: ToolItemProps,
  change: (blob: ComponentBlob) => ComponentBlob,
) {
  // Component and blob are copied, and the result of `change` is laid over the old blob, so fields
  // it doesn't name survive. It gets each component's own blob, which the two toggles rely on.
  onComponentChange?.(selectedComponents.map((one) => ({ ...one, blob: { ...one.blob, ...change(one.blob) } })))
}
