import { serveWhiteboard } from '../windows/whiteboard/serveWhiteboard.ts'
import { Lesson } from './Lesson.ts'
import { mapImmediateToTimers } from './mapImmediateToTimers.ts'

mapImmediateToTimers()
Lesson('whiteboard')
serveWhiteboard()
