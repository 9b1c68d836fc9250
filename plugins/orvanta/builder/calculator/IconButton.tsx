/*
 * Draws a button whose icon is a class, with its name given as both tooltip and label.
 */
import clsx from 'clsx'
import type { ComponentProps } from 'react'

export function IconButton({
  icon,
  name,
  className,
  ...button
}: ComponentProps<'button'> & { icon: string; name: string }) {
  return (
    <button
      type="button"
      className={clsx('ov-calculator__button', icon, className)}
      title={name}
      aria-label={name}
      {...button}
    />
  )
}
