const ACTIVITY_ID = /(?<="learningActivityId":")[\w-]+/g

/** The activities that a card or a lesson names, given as JSON. */
export function findActivityIds(json: string): string[] {
  return [...new Set(json.match(ACTIVITY_ID))]
}

export function replaceActivityIds<Holder extends object>(holder: Holder, ids: ReadonlyMap<string, string>): Holder {
  return ids.size === 0 ? holder : JSON.parse(JSON.stringify(holder).replace(ACTIVITY_ID, (id) => ids.get(id) ?? id))
}
