/** Whether nothing more can be written there: the disk is full, or the account has used up its share of it. */
export const isDiskFull = (error: unknown): boolean => ['ENOSPC', 'EDQUOT'].includes(String(Object(error).code))
