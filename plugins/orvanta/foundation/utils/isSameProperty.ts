/**
 * Whether a form holds what is saved. Of records only their ids count, of lists not the order, and an emptied property is
 * the same as one that was never filled in.
 */
export function isSameProperty(name: string, held: unknown, saved: unknown): boolean {
  const read = (value: unknown) => {
    const listed = name === 'tags' && typeof value === 'string' ? value.split(',') : value
    return Array.isArray(listed) ? listed.map(idOf).sort().join('\n') : idOf(listed)
  }
  return read(held) === read(saved)
}

function idOf(value: unknown): unknown {
  return typeof value === 'object' && value !== null && 'id' in value ? value.id : (value ?? '')
}
