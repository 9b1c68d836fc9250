import { ENTITY_EXTENSIONS, type EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { entities } from '../../services/BuilderService.ts'
import { CrashedEntitiesService } from '../../services/CrashedEntitiesService.ts'
import { system } from '../../services/system.ts'

/**
 * Tells of the work that a crash or a power cut has left in no file; its teacher may not know where to look for it. Once
 * is enough: from then on it stands in Apps.
 */
export async function offerUnsavedWork(): Promise<void> {
  const title = i18n.components.panels.Apps.continueCrashedSessionConfirmTitle
  for (const kind of Object.keys(ENTITY_EXTENSIONS) as EntityKind[]) {
    for (const { containerFolder, fileName, filePath, isOffered } of await CrashedEntitiesService.getCrashedEntities(
      kind,
    )) {
      if (filePath || isOffered) continue
      const message = i18n.notifications.whiteboardRecovered.message.replace('{0}', () => fileName)
      await system.notify({ title, message })
      await entities.updateExtractedEntity(kind, { containerFolder, isOffered: true })
    }
  }
}
