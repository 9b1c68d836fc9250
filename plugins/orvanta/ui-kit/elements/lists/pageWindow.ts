interface Pages {
  current: number
  first: 0 | 1
  last: number
  /** One button more than this is shown when there are enough pages. */
  visible: number
}

/** The pages around the current one that get a button. */
export function pageWindow({ current, first, last, visible }: Pages): number[] {
  const from = Math.max(current - Math.floor(visible / 2), first)
  const to = Math.min(from + visible, last)
  const start = Math.max(to - visible, first)
  return Array.from({ length: Math.max(0, to - start + 1) }, (_, index) => start + index)
}
