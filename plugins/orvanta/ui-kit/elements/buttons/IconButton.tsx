interface IconButtonProps {
  icon: string
  label: string
  disabled?: boolean
  /** A quick second press counts too, as for the next page. */
  repeats?: boolean
  onClick: () => void
}

/** A quiet button that is named by its tooltip. */
export function IconButton({ icon, label, repeats, ...button }: IconButtonProps) {
  return (
    <button
      type="button"
      className="button button-tertiary mod-icon"
      aria-label={label}
      title={label}
      data-repeats={repeats}
      {...button}
    >
      <span className={icon} aria-hidden />
    </button>
  )
}
