/** Calls whenever somebody looks at the page again, whose device may have slept meanwhile. The answer stops that. */
export function onPageReturn(listener: () => unknown): () => void {
  const handleChange = () => void (document.hidden || listener())
  document.addEventListener('visibilitychange', handleChange)
  return () => document.removeEventListener('visibilitychange', handleChange)
}
