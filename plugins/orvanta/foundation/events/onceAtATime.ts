/**
 * For work that is asked for by hundreds at once, such as reading a list anew: while it is under way, all further calls
 * together have it done once more.
 */
export function onceAtATime(work: () => Promise<unknown>): () => Promise<void> {
  let isWanted = false
  let isUnderWay = false
  return async () => {
    isWanted = true
    if (isUnderWay) return
    isUnderWay = true
    try {
      while (isWanted) {
        isWanted = false
        await work().catch((error) => {
          if (!isWanted) throw error
        })
      }
    } finally {
      isUnderWay = false
    }
  }
}
