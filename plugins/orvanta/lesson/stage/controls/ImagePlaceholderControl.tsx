// Kept for its names: nothing in the product uses this file.

import { TransformControl, type TransformControlProps } from './TransformControl.tsx'

const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 200" fill="none" stroke="#999">' +
    '<path d="M0 0h400v200H0z" fill="#eee"/><path d="M0 0l400 200M400 0 0 200"/></svg>',
)}`

/** A transform control over a picture that stands for one still to come. */
export function ImagePlaceholderControl(props: TransformControlProps) {
  return (
    <g>
      <TransformControl {...props} />
      <image href={PICTURE} width={400} height={200} />
    </g>
  )
}
