import { useId } from 'react'
import { SvgLayer } from '../card/SvgLayer.tsx'
import type { ViewProps } from '../card/ViewProps.ts'
import { spotlightPath } from '../geometry/spotlightPath.ts'
import { Transform } from '../geometry/Transform.ts'

/** A cover over the card: whole, with a hole in it, or only the spot that the hole would be. */
export function RevealerComponentView({ model }: ViewProps) {
  const maskId = `revealer-mask${useId()}`
  const { x, y, w, h } = Transform.fromFundaraStyles(model.styles)
  const { mode, color, colorFlip } = model.blob
  const spot = mode === 'spotlight' && spotlightPath(model.blob, x, y).encode()
  const cover = { x, y, width: w, height: h }
  return (
    <SvgLayer className="ov-revealer" width={1} height={1} data-component-id={model.id} aria-hidden="true">
      {spot && !colorFlip && (
        <mask id={maskId}>
          <rect {...cover} fill="white" />
          <path d={spot} fill="black" />
        </mask>
      )}
      {spot && colorFlip ? (
        <path d={spot} fill={color} />
      ) : (
        <rect {...cover} fill={color} mask={spot ? `url(#${maskId})` : undefined} />
      )}
    </SvgLayer>
  )
}
