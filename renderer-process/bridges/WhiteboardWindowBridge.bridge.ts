/*
 * Sets up the timer functions, calls Lesson for the whiteboard, then starts to serve it.
 */
import { serveWhiteboard } from '../windows/whiteboard/serveWhiteboard.ts'
import { Lesson } from './Lesson.ts'
import { mapImmediateToTimers } from './mapImmediateToTimers.ts'
import './writeWork.ts'

mapImmediateToTimers()
Lesson('whiteboard')
serveWhiteboard()
