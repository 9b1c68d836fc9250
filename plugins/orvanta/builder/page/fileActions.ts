import { oneRun } from '#foundation/events/oneRun.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { explain } from '#foundation/notices/showRefusal.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { saveLessonFile } from '#lesson/commands/saveLessonFile.ts'
import { showRefusal } from '#lesson/commands/sendEdit.ts'
import type { BuilderStore } from './BuilderStore.ts'

/** A second press while the first is under way must not make a second lesson. */
export const uploadLessonFile = oneRun(upload)

/** Saves the lesson, and tells whether it has reached the teacher's drive. */
async function upload({ shell, lessonManager }: BuilderStore): Promise<void> {
  const texts = lang.lesson.builder.file
  if (!(await saveLessonFile({ isQuiet: true }))) return
  const hideNotice = showNotice({ text: texts.uploading, isLasting: true })
  try {
    await shell?.uploadLesson(lessonManager.lesson)
    hideNotice()
    showNotice({ type: 'success', text: texts.uploaded })
  } catch (error) {
    ErrorLog.error('fileActions -> uploadLessonFile', error)
    hideNotice()
    showNotice({ type: 'error', text: explain(error, texts.notUploaded), timeout: 0 })
  }
}

/** The shell shows the lesson on the whiteboard, and closes the builder. */
export async function presentLessonFile({ lessonManager }: BuilderStore): Promise<void> {
  lessonManager.flush()
  try {
    await DesktopBridge.showLessonForWhiteboard?.(lessonManager.lesson)
  } catch (error) {
    ErrorLog.error('fileActions -> presentLessonFile', error)
    showNotice({ type: 'error', text: lang.lesson.builder.file.notPresented, timeout: 0 })
  }
}

/** The shell asks about unsaved changes, and refuses when the teacher stays. */
export async function exitLessonFile({ shell }: BuilderStore): Promise<void> {
  try {
    await shell?.exitBuilder()
  } catch (reason) {
    if (reason instanceof Error) showRefusal(reason)
  }
}
