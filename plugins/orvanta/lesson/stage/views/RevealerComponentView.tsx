import { useId } from 'react'
import { SvgLayer } from '../card/SvgLayer.tsx'
import type { ViewProps } from '../card/ViewProps.ts'
import { spotlightPath } from '../geometry/spotlightPath.ts'
import { Transform } from '../geometry/Transform.ts'

/** A cover over the card: whole, with a hole in it, or only the spot that the hole would be. */
export function RevealerComponentView({ model, ...card }: ViewProps) {
  const maskId = `revealer-mask${useId()}`
  const { x, y, w, h } = Transform.fromFundaraStyles(model.styles)
  const { mode, color, colorFlip } = model.blob
  const spot = mode === 'spotlight' && spotlightPath(model.blob, x, y).encode()
  // What has been pulled off the card covers nothing around it.
  const [left, top] = [Math.max(0, x), Math.max(0, y)]
  const [right, bottom] = [Math.min(card.width, x + w), Math.min(card.height, y + h)]
  const cover = { x: left, y: top, width: Math.max(0, right - left), height: Math.max(0, bottom - top) }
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
