import clsx from 'clsx'
import { type CSSProperties, type ReactNode, type Ref, useEffect, useRef } from 'react'
import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { Color } from '#foundation/utils/Color.ts'
import type { Component, ComponentStyles } from '../../model/Component.ts'
import { ComponentActionIndicator } from '../controls/ComponentActionIndicator.tsx'
import { componentShouldBeAncored } from '../controls/cardInteractions.ts'
import { borderStyleOf } from '../geometry/dashes.ts'
import { transformOf } from '../geometry/ShapePaths.ts'
import { toPixels } from '../geometry/toPixels.ts'
import type { ViewProps } from './ViewProps.ts'

export interface WrapperProps {
  view: ViewProps
  /** What the view has found for a component that came without a size or place. */
  measured?: ComponentStyles
  className?: string
  style?: CSSProperties
  ref?: Ref<HTMLDivElement>
  children?: ReactNode
}

/** A component's box on the card, with its border, fill and opacity, around what its view draws. */
export function CardComponentWrapper({ view, measured, className, style, ref, children }: WrapperProps) {
  const { model, mode, scaleFactor } = view
  const { styles } = model
  useReportOnce(view, measured)
  const borderWidth = toPixels(styles.borderWidth ?? styles.strokeWidth)
  const look: CSSProperties = {
    borderWidth,
    borderColor: withoutBaseOpacity(styles, styles.borderColor || styles.stroke, styles.strokeOpacity) || 'transparent',
    borderStyle: borderWidth ? borderStyleOf(styles) : 'none',
    backgroundColor: withoutBaseOpacity(styles, styles.backgroundColor || styles.fill, styles.fillOpacity),
    opacity: toPixels(styles.baseOpacity),
  }
  const box = transformOf(measured ? { ...model, styles: { ...styles, ...measured } } : model).viewStyles
  return (
    <div
      ref={ref}
      className={clsx('ov-component', className, componentShouldBeAncored(mode, model) && 'mod-anchored')}
      data-component-id={model.id}
      style={{ ...box, ...look, ...style }}
    >
      {children}
      {view.actionIndicatorEnable && <ComponentActionIndicator mode={mode} model={model} scaleFactor={scaleFactor} />}
    </div>
  )
}

/** Older lessons say "as large as the card" by "100%", and by the 100 that a schema has made of it. */
export function isUnsized({ styles }: Component, countsHundred = true): boolean {
  const lengths = [styles.width, styles.height].map(toPixels)
  return lengths.some((length) => length === undefined || (countsHundred && length === 100))
}

/** The card's size for a component that has none. */
export function cardSizeIfUnsized(
  { model, width, height }: ViewProps,
  countsHundred = false,
): ComponentStyles | undefined {
  return isUnsized(model, countsHundred) ? { width, height } : undefined
}

/** Changes styles as a finding of the view, not as a step of the teacher's. */
export function reportStyles(view: ViewProps, found: ComponentStyles, flags: { grownText?: string } = {}): void {
  const { model: component, cardId } = view
  const styles = Object.entries(found).map(([property, value]) => ({
    property,
    value,
    old: component.styles[property],
  }))
  const data = { cardId, component, changes: { styles } }
  view.onComponentEvent({ src: view, type: COMPONENT_EVENT.STYLES_UPDATE, data, skipHistory: true, ...flags })
}

function useReportOnce(view: ViewProps, measured?: ComponentStyles): void {
  const isReported = useRef(false)
  useEffect(() => {
    if (!measured || !view.isOnStage || isReported.current) return
    isReported.current = true
    reportStyles(view, measured)
  })
}

/** Whether a colour is of the form in which the tools write one that they have folded an opacity into. */
export function holdsOpacity(color: string | undefined): color is string {
  return /^rgba\([\d.\s,]+\)$/.test(color ?? '')
}

/** The tools fold the whole component's opacity into its colours too, and its box would thin them a second time. */
function withoutBaseOpacity({ baseOpacity }: ComponentStyles, color = '', opacity: unknown = 1): string | undefined {
  if ((toPixels(baseOpacity) ?? 1) === 1 || !holdsOpacity(color)) return color || undefined
  const own = Color.fromString(color)
  own.a = 255 * (toPixels(opacity) ?? 1)
  return own.toRGBAColorFunctionString()
}
