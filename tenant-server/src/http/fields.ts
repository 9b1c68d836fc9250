import { z } from 'zod'
import { readClassCode } from '#foundation/locale/readClassCode.ts'
import { cleanName } from './cleanName.ts'

/** The id of a record. Whether there is such a record, and whose it is, is for the row to ask. */
export const id = z.string().min(1).max(100)

/** The `lastUpdatedOn` of the record that was changed, for `noteSave`. */
export const loadedOn = z.number().optional()

/** A name, a code, a token or a word of search: whatever fits on one line. */
export const line = z.string().max(500).overwrite(cleanName)

/** What people call something or somebody, for others to read. */
export const name = (longest: number) => z.string().overwrite(cleanName).trim().min(1).max(longest)

/** A class's code, on whichever keyboard somebody has typed it. */
export const typedCode = line.overwrite(readClassCode)
