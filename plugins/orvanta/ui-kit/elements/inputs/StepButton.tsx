import clsx from 'clsx'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

interface StepButtonProps {
  icon: string
  label: string
  disabled: boolean
  onStep: () => void
}

const FIRST_WAIT = 400
const NEXT_WAIT = 80

/** Steps at each press, and goes on while it is held. */
export function StepButton({ icon, label, disabled, onStep }: StepButtonProps) {
  const [isHeld, setHeld] = useState(false)
  const hasRepeated = useRef(false)
  const repeat = useEffectEvent(() => {
    hasRepeated.current = true
    onStep()
  })
  // The button hears no more of a press once it is disabled.
  if (isHeld && disabled) setHeld(false)
  useEffect(() => {
    if (!isHeld) return
    let timer = setTimeout(function next() {
      repeat()
      timer = setTimeout(next, NEXT_WAIT)
    }, FIRST_WAIT)
    return () => clearTimeout(timer)
  }, [isHeld])
  const handlePress = () => {
    hasRepeated.current = false
    setHeld(true)
  }
  const handleEnd = () => setHeld(false)
  const handleClick = () => {
    // The click at the end of a long press is no further step.
    if (!hasRepeated.current) onStep()
    hasRepeated.current = false
  }
  return (
    <button
      type="button"
      tabIndex={-1}
      className={clsx('ov-number-input__step', icon)}
      aria-label={label}
      disabled={disabled}
      data-repeats
      onPointerDown={handlePress}
      onPointerUp={handleEnd}
      onPointerLeave={handleEnd}
      onPointerCancel={handleEnd}
      onContextMenu={(event) => event.preventDefault()}
      onClick={handleClick}
    />
  )
}
