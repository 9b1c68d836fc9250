/*
 * Calls composeWords, then countPresses, once on import and exports nothing.
 */
import { composeWords } from '#foundation/events/composeWords.ts'
import { countPresses } from '#foundation/events/countPresses.ts'

composeWords()
countPresses()
