/*
 * Sets up an offline page, with `desktop` published before Overrides runs.
 */
import { Lesson } from './Lesson.ts'
import { mapImmediateToTimers } from './mapImmediateToTimers.ts'
import { Overrides } from './Overrides.ts'
import './writeWork.ts'

mapImmediateToTimers()
Lesson('offline')
Overrides()
