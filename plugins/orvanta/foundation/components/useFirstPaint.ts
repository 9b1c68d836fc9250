import { useEffect, useState } from 'react'
import { afterPaint } from '../utils/afterPaint.ts'

let isPainted = false

/** Whether the application has been painted: its very first frame is there sooner with less in it. */
export function useFirstPaint(): boolean {
  const [isPast, setPast] = useState(isPainted)
  useEffect(() => {
    if (isPast) return
    void afterPaint().then(() => {
      isPainted = true
      setPast(true)
    })
  }, [isPast])
  return isPast
}
