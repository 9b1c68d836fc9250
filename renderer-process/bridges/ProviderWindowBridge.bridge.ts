/*
 * Sets up the timer functions before calling Lesson for the provider.
 */
import { Lesson } from './Lesson.ts'
import { mapImmediateToTimers } from './mapImmediateToTimers.ts'

mapImmediateToTimers()
Lesson('provider')
