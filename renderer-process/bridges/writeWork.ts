import { activityService } from '../services/activity/ActivityService.ts'
import { assessmentService } from '../services/assessment/AssessmentService.ts'
import { lessonService } from '../services/lesson/LessonService.ts'

/** Main calls it before the page goes. */
async function writeWork(): Promise<void> {
  await Promise.all([lessonService.writeNow(), activityService.writeNow(), assessmentService.writeNow()])
}

Object.assign(globalThis, { writeWork })
