import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { drawForPaper, isForPaper } from './forPaper.ts'

/** Whether the page is being printed, or has been. What waits to be looked at is then drawn, too. */
export function useIsPrinted(): boolean {
  const [isPrinted, setPrinted] = useState(isForPaper)
  useEffect(() => {
    const print = () => drawForPaper(() => flushSync(() => setPrinted(true)))
    window.addEventListener('beforeprint', print)
    return () => window.removeEventListener('beforeprint', print)
  }, [])
  return isPrinted
}
