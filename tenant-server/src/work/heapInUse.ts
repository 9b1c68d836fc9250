import { getHeapStatistics } from 'node:v8'

/** The part of the memory for the program's records that is taken, from 0 to 1. At its end the server would stop. */
export function heapInUse(): number {
  const { used_heap_size: used, heap_size_limit: limit } = getHeapStatistics()
  return used / limit
}

/** The bytes of it that are left. */
export function freeHeap(): number {
  const { used_heap_size: used, heap_size_limit: limit } = getHeapStatistics()
  return limit - used
}
