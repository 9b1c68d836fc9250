import { z } from 'zod'
import { readClassCode } from '#foundation/locale/readClassCode.ts'
import { cleanName } from './cleanName.ts'

/** The id of a record. Whether there is such a record, and whose it is, is for the row to ask. */
export const id = z.string().min(1).max(100)

/** The `lastUpdatedOn` of the record that was changed, for `noteSave`. */
export const loadedOn = z.number().optional()

/** A name, a code, a token or a word of search: whatever fits on one line. */
export const line = z.string().max(500).overwrite(cleanName)

/** A class's code, on whichever keyboard somebody has typed it. */
export const typedCode = line.overwrite(readClassCode)
