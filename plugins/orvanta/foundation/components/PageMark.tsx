import { useLayoutEffect } from 'react'

/** How many are on the page of each. */
const marks = new Map<string, number>()

/**
 * Marks the document with a class for as long as this is on the page, for the looks of what stands beside the page, such
 * as notices. A `:has()` there would have the browser watch all that changes in a page.
 */
export function PageMark({ name }: { name: string }) {
  useLayoutEffect(() => {
    count(name, 1)
    return () => count(name, -1)
  }, [name])
  return null
}

function count(name: string, change: number): void {
  const left = (marks.get(name) ?? 0) + change
  marks.set(name, left)
  document.documentElement.classList.toggle(name, left > 0)
}
