import { ENTITY_EXTENSIONS, type EntityKind } from '../../constants/RESOURCE_TYPES.ts'
import { CrashedEntitiesService } from '../../services/CrashedEntitiesService.ts'
import { i18n } from '../../services/i18n.ts'
import { system } from '../../services/system.ts'

/** Tells of the work that a crash or a power cut has left in no file; its teacher may not know where to look for it. */
export async function offerUnsavedWork(): Promise<void> {
  const kinds = Object.keys(ENTITY_EXTENSIONS) as EntityKind[]
  const left = (await Promise.all(kinds.map(CrashedEntitiesService.getCrashedEntities))).flat()
  const title = i18n.components.panels.Apps.continueCrashedSessionConfirmTitle
  for (const { fileName, filePath } of left) {
    if (filePath) continue
    const message = i18n.notifications.whiteboardRecovered.message.replace('{0}', () => fileName)
    await system.notify({ title, message })
  }
}
