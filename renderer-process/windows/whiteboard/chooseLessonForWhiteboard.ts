/*
 * Leads from the file dialog through the lesson's container folder to the whiteboard window. A
 * cancelled dialog or a file that yields no folder ends it quietly, and a lesson joins the recent
 * list only after the whiteboard has shown it.
 */
import { ENTITY_EXTENSIONS } from '#common/entities/RESOURCE_TYPES.ts'
import { BuilderService } from '../../services/BuilderService.ts'
import { dialogs } from '../../services/dialogs.ts'
import { RecentEntitiesService } from '../../services/RecentEntitiesService.ts'
import { EntityUtils } from '../../utils/EntityUtils.ts'
import { WhiteboardWindow } from './WhiteboardWindow.ts'

/** Lets the teacher choose a lesson's file, and presents it on the whiteboard. */
export async function chooseLessonForWhiteboard(): Promise<void> {
  const filters = [{ name: 'Orvanta Lesson', extensions: [ENTITY_EXTENSIONS.lesson] }]
  const filePath = await dialogs.openFile({ parent: WhiteboardWindow.name, filters })
  if (!filePath) return
  let folder: string | undefined
  await EntityUtils.entityContainerFolderFromPath('lesson', filePath, (containerFolder) => {
    folder = containerFolder
  })
  if (!folder) return
  try {
    await WhiteboardWindow.showAsLesson(folder)
    await RecentEntitiesService.addToRecentEntitiesList('lesson', filePath)
  } catch (reason) {
    if (reason !== 'refused') throw reason
    // After a refusal the extracted folder is cleared only when the entity found for this file
    // lies in that same folder and isn't dirty.
    const { entity } = await BuilderService.isCrashedEntity('lesson', filePath)
    if (entity?.containerFolder === folder && !entity.dirty) await BuilderService.clearExtractedEntity('lesson', folder)
  }
}
