import type { ComponentProps } from 'react'

export interface SvgLayerProps extends ComponentProps<'svg'> {
  layer?: string
}

/** A drawing that lies over its card's top left corner and may reach beyond its own size. */
export function SvgLayer({ layer, style, children, ...attributes }: SvgLayerProps) {
  return (
    // biome-ignore lint/a11y/noSvgWithoutTitle: a layer has no meaning of its own; what it holds names itself
    <svg
      {...attributes}
      data-layer={layer}
      version="1.2"
      baseProfile="tiny"
      xmlns="http://www.w3.org/2000/svg"
      style={{ overflow: 'visible', position: 'absolute', top: 0, left: 0, ...style }}
    >
      {children}
    </svg>
  )
}
