import { useContext, useEffect, useEffectEvent, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { Component, ComponentStyles } from '../../model/Component.ts'
import { CardComponentWrapper, reportStyles } from '../card/CardComponentWrapper.tsx'
import { CARD_MODES } from '../card/modes.ts'
import type { ViewProps } from '../card/ViewProps.ts'
import { MovingComponentsContext } from '../controls/MovingComponents.ts'
import { Transform } from '../geometry/Transform.ts'
import { toPixels } from '../geometry/toPixels.ts'
import { CardText } from './CardText.tsx'
import { EditorStateStore } from './EditorStateStore.ts'
import { inksOn } from './inkOn.ts'

/** The new texts that have been opened. A record keeps its mark, but coming back to its card isn't creating it. */
const opened = new Set<string>()

/** A text box. It is as high as it was made, or as its text. */
export function TextComponentView(view: ViewProps) {
  const { model, mode, textEditable, isSelected, isOnStage } = view
  const box = useRef<HTMLDivElement>(null)
  const moving = useContext(MovingComponentsContext)
  const { w, h, ox, oy } = Transform.fromFundaraStyles(model.styles)

  const isNew = Boolean(model._focusOnCreate && textEditable && isSelected)
  useEffect(() => {
    if (!isNew || opened.has(model.id)) return
    opened.add(model.id)
    EditorStateStore.editText(model.id)
  }, [isNew, model.id])

  // The frame and its handles follow the stored size, so that is kept up while the text is worked on.
  const keepSize = useEffectEvent(() => {
    const grown = box.current && moving.isEmpty && growTo(model, box.current.offsetWidth, box.current.offsetHeight)
    if (grown) reportStyles(view, grown, { grownText: model.id })
  })
  const isWorkedOn = Boolean(isOnStage && textEditable && isSelected)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new observer measures at once, which a new record needs
  useEffect(() => {
    if (!isWorkedOn || !box.current) return
    const observer = new ResizeObserver(() => keepSize())
    observer.observe(box.current)
    return () => observer.disconnect()
  }, [isWorkedOn, model.styles])

  const isBuilder = mode === CARD_MODES.BUILDER
  if (model.styles.template && !isBuilder) return null
  const fill = model.styles.backgroundColor || model.styles.fill
  const style = {
    ...inksOn(fill),
    width: toPixels(model.styles.width) ?? 'max-content',
    maxWidth: toPixels(model.styles.width) === undefined ? view.width : undefined,
    height: undefined,
    minHeight: h,
    transformOrigin: `${ox * w}px ${oy * h}px`,
  }
  return (
    <CardComponentWrapper ref={box} view={view} className="ov-text-box" style={style}>
      <CardText {...{ view, fill }} placeholder={isBuilder ? lang.card.components.text.emptyPlaceholder : undefined} />
    </CardComponentWrapper>
  )
}

/** The styles of a box that has outgrown its stored size. Its first line stays where it is, also when it is turned. */
export function growTo({ styles }: Component, width: number, height: number): ComponentStyles | undefined {
  const before = Transform.fromFundaraStyles(styles)
  const hasWidth = toPixels(styles.width) !== undefined
  if (hasWidth && height <= before.h + 1) return undefined
  const after = new Transform({ ...before, w: hasWidth ? before.w : width + 1, h: height })
  const [[corner], [moved]] = [before.corners, after.corners]
  const place =
    before.rangle === 0 && before.sy > 0
      ? {}
      : { left: after.x + corner.x - moved.x, top: after.y + corner.y - moved.y }
  return { ...place, ...(!hasWidth && { width: after.w }), height }
}
