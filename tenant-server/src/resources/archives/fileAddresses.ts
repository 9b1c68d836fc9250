/** The id in the address of one of the school's files. */
export const FILE_ADDRESS = /(?<=resourceId=)[\w-]+/g

/** The files that a record shows, wherever in it their addresses stand. */
export function findFileIds(record: unknown): Set<string> {
  return new Set(JSON.stringify(record ?? null).match(FILE_ADDRESS))
}
