import { createContext, type Ref, useContext, useMemo } from 'react'
import { guests } from '../card/guests.ts'
import type { Photographable, ViewProps } from '../card/ViewProps.ts'
import { toPixels } from '../geometry/toPixels.ts'
import type { AnnotationLayer } from '../ink/AnnotationLayer.tsx'

/** The ink layer of the card that an instrument lies on. */
export type InkOfCard = () => AnnotationLayer | undefined

export const InkContext = createContext<InkOfCard>(() => undefined)

/** An instrument places itself, in card pixels, and takes pointer input where it sets `pointer-events`. */
export interface InstrumentProps extends ViewProps {
  getInk: InkOfCard
  ref?: Ref<Photographable>
}

/** A measuring instrument or the calculator. */
export function CardTool(view: Omit<InstrumentProps, 'getInk'>) {
  const { model, width, height } = view
  const getInk = useContext(InkContext)
  const sized = useMemo(() => {
    const size = { width: toPixels(model.styles.width) || width, height: toPixels(model.styles.height) || height }
    return { ...model, styles: { ...model.styles, ...size } }
  }, [model, width, height])
  const { instruments } = guests
  const { toolType = '' } = model.blob
  const Instrument = Object.hasOwn(instruments, toolType) ? instruments[toolType] : undefined
  return Instrument ? <Instrument {...view} model={sized} getInk={getInk} /> : null
}
