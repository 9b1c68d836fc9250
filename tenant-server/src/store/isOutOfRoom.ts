/** Whether something has failed as the disk is full: nothing of it is stored. */
export function isOutOfRoom(error: unknown): boolean {
  return error instanceof Error && 'code' in error && ['SQLITE_FULL', 'ENOSPC', 'EDQUOT'].includes(String(error.code))
}
