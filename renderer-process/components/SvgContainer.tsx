// Kept for its names: nothing in the product uses this file.

import type { SVGProps } from 'react'

/** The root of a drawing that lies over what surrounds it. */
export function SvgContainer({ style, children, ...others }: SVGProps<SVGSVGElement>) {
  return (
    <svg
      role="presentation"
      xmlns="http://www.w3.org/2000/svg"
      version="1.2"
      baseProfile="tiny"
      {...others}
      style={{ overflow: 'visible', position: 'absolute', ...style }}
    >
      {children}
    </svg>
  )
}
