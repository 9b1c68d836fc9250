import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'

/**
 * Has the desktop shell save this page's lesson into its file, as the last thing before the lesson `isLeft`. False when the
 * teacher cancels, or was told why not.
 */
export async function saveLessonFile({ saveAs = false, isQuiet = false, isLeft = false } = {}): Promise<boolean> {
  try {
    await DesktopBridge.lessonService?.[isLeft ? 'saveToLeave' : 'saveLessonLocal'](saveAs)
  } catch {
    return false
  }
  if (!isQuiet) showNotice({ type: 'success', text: lang.lesson.builder.file.saved })
  return true
}
