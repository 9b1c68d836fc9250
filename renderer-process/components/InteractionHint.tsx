// Kept for its names: nothing in the product uses this file.

import clsx from 'clsx'

export interface InteractionHintProps {
  type: 'swipe-left' | 'swipe-right' | (string & {})
  size?: 'small' | 'large'
  center?: boolean
}

const directions: Record<string, string> = { 'swipe-left': 'mod-left', 'swipe-right': 'mod-right' }
const sizes: Record<string, string> = { small: 'mod-small', large: 'mod-large' }

/** Shows which way to swipe. */
export function InteractionHint({ type, size, center = false }: InteractionHintProps) {
  return (
    <div className={clsx('interaction-hint', directions[type], size && sizes[size], { 'mod-center': center })}>
      <span className="p-icon-arrow-left" aria-hidden="true" />
      Swipe
    </div>
  )
}
