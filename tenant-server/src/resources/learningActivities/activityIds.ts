const ACTIVITY_ID = /("learningActivityId":")([\w-]+)/g

/** The activities that a card or a lesson names, given as JSON. */
export function findActivityIds(json: string): string[] {
  return [...new Set(Array.from(json.matchAll(ACTIVITY_ID), ([, , id]) => id!))]
}

export function replaceActivityIds<Holder extends object>(holder: Holder, ids: ReadonlyMap<string, string>): Holder {
  if (ids.size === 0) return holder
  const rename = (_: string, field: string, id: string) => field + (ids.get(id) ?? id)
  return JSON.parse(JSON.stringify(holder).replace(ACTIVITY_ID, rename))
}
