import clsx from 'clsx'
import type { ComponentProps } from 'react'

export interface CardControlProps extends ComponentProps<'button'> {
  icon: string
  label: string
}

/** A round button at the edge of a presented card. Its click is no click on the card. */
export function CardControl({ icon, label, className, onClick, ...attributes }: CardControlProps) {
  return (
    <button
      type="button"
      className={clsx('button button-secondary round mod-round mod-icon card-control', className)}
      title={label}
      aria-label={label}
      {...attributes}
      onClick={(event) => {
        event.stopPropagation()
        onClick?.(event)
      }}
    >
      <span className={icon} aria-hidden="true" />
    </button>
  )
}
