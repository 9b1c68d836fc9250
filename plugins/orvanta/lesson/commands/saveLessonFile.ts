import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'

/** Has the desktop shell save this page's lesson into its file. False when the teacher cancels, or was told why not. */
export async function saveLessonFile({ saveAs = false, isQuiet = false } = {}): Promise<boolean> {
  try {
    await DesktopBridge.lessonService?.saveLessonLocal(saveAs)
  } catch {
    return false
  }
  if (!isQuiet) showNotice({ type: 'success', text: lang.lesson.builder.file.saved })
  return true
}
