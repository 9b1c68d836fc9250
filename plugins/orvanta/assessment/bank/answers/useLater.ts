import { useEffect, useState } from 'react'

/** Turns true some milliseconds after the component is first shown: who skims through a bank builds no editors. */
export function useLater(delay: number): boolean {
  const [isLater, setLater] = useState(false)
  useEffect(() => {
    const timer = setTimeout(setLater, delay, true)
    return () => clearTimeout(timer)
  }, [delay])
  return isLater
}
