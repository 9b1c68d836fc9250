import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { Color } from '#foundation/utils/Color.ts'
import type { Component, ComponentStyles } from '#lesson/model/Component.ts'
import type { BarFacts, ToolItemProps } from '../base/ToolItem.tsx'

export const DASH_PATTERNS = ['0', '1', '5 1', '5 5', '10 5'] as const

/** Hands the selection to the bar with other styles: to be shown only, while a slider is still held. */
export function changeStyles(props: ToolItemProps, styles: ComponentStyles, isAdjusting = false): void {
  const changed = (props.selectedComponents ?? []).map((component) => restyle(component, styles))
  ;(isAdjusting ? props.onComponentAdjust : props.onComponentChange)?.(changed)
}

/** A copy with other styles. What isn't a shape is drawn as a box, whose border has names of its own. */
export function restyle(component: Component, changes: ComponentStyles): Component {
  const isBox = component.type !== COMPONENT_TYPE.SHAPE && changes.strokeWidth !== undefined
  const styles = {
    ...component.styles,
    ...changes,
    ...(isBox && { borderWidth: changes.strokeWidth, borderStyle: 'solid' }),
  }
  const isColoring = Object.keys(changes).some((name) => /^(fill|stroke|\w+Opacity)$/.test(name))
  return { ...component, styles: isColoring ? blendStyles(styles) : styles }
}

/** The styles with their opacities folded into their colours. */
export function blendStyles(styles: ComponentStyles): ComponentStyles {
  try {
    return Color.blendIntraComponentOpacity({ styles: { ...styles } }).styles
  } catch {
    // An imported lesson may name a colour by a word, which has no channels to fold anything into.
    return styles
  }
}

/** A colour without its opacity, or as it is where it has none. */
export function opaque(color: string): string {
  return readColor(color)?.toRGBColorFunctionString() ?? color
}

export function readColor(color: string): Color | undefined {
  return /^(#([\da-f]{3}){1,2}|rgba?\([\d.\s,]+\))$/i.test(color) ? new Color(color) : undefined
}

export const fillOf = (styles: ComponentStyles = {}): string => styles.fill || styles.backgroundColor || 'transparent'
export const strokeOf = (styles: ComponentStyles = {}): string => styles.stroke || styles.borderColor || 'transparent'
export const percentOf = (opacity = 1): number => Math.round(opacity * 100)

/** The seven values that make a component's look, with opacities in percent. */
export const lookOf = (styles: ComponentStyles) => ({
  fill: opaque(fillOf(styles)),
  fillOpacity: percentOf(styles.fillOpacity),
  border: opaque(strokeOf(styles)),
  borderOpacity: percentOf(styles.strokeOpacity),
  borderWidth: styles.strokeWidth ?? 1,
  borderStyle: [styles.strokeDashArray ?? '0'].flat().join(' '),
  opacity: percentOf(styles.baseOpacity),
})

/** The styles of the one selected component; nothing when several are. */
export function onlyStyles({ selectedComponents = [] }: BarFacts): ComponentStyles | undefined {
  return selectedComponents.length === 1 ? selectedComponents[0]!.styles : undefined
}

/** A rule for `shouldDisplay`: something is selected, and all of it passes. */
export function whenAll(passes: (component: Component) => boolean) {
  return ({ selectedComponents = [] }: BarFacts): boolean =>
    selectedComponents.length > 0 && selectedComponents.every(passes)
}

export const ofType =
  (...types: string[]) =>
  ({ type }: Component): boolean =>
    types.includes(type)

const isBorderless = ofType(COMPONENT_TYPE.REVEALER, COMPONENT_TYPE.TOOL, COMPONENT_TYPE.WIDGET, COMPONENT_TYPE.GROUP)

export const canHaveBorder = whenAll((component) => !isBorderless(component))
