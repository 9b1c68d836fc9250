/** The teacher's remarks on an item. A notebook has none: it keeps its entries under the same name. */
export function remarksOf({ notes }: { notes?: unknown }): string {
  return typeof notes === 'string' ? notes : ''
}
