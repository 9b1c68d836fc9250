/*
 * Calls countPresses once on import and exports nothing.
 */
import { countPresses } from '#foundation/events/countPresses.ts'

countPresses()
