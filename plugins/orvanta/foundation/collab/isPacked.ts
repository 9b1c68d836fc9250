/** Whether a message's data came as pieces that are still to be unpacked. All who read it go by this, so that all read the same. */
export function isPacked({ data, uncompressed }: { data?: unknown; uncompressed?: unknown }): boolean {
  return Array.isArray(data) && !uncompressed
}
