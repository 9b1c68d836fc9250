interface IconButtonProps {
  icon: string
  label: string
  disabled?: boolean
  onClick: () => void
}

/** A quiet button that is named by its tooltip. */
export function IconButton({ icon, label, ...button }: IconButtonProps) {
  return (
    <button type="button" className="button button-tertiary mod-icon" aria-label={label} title={label} {...button}>
      <span className={icon} aria-hidden />
    </button>
  )
}
