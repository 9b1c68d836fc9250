import { useEffect, useState } from 'react'

const CLOSING_TIME = 250

/** The value, and for a moment after it has gone the last one, so that what shows it can fade out. */
export function useLingering<Value>(value: Value | undefined): Value | undefined {
  const [last, setLast] = useState(value)
  if (value !== undefined && value !== last) setLast(value)
  useEffect(() => {
    const timer = value === undefined ? setTimeout(setLast, CLOSING_TIME, undefined) : undefined
    return () => clearTimeout(timer)
  }, [value])
  return value ?? last
}
