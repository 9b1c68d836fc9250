import { ENTITY_EXTENSIONS, type EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { Turns } from '#host/Turns.ts'
import { entities } from '../../services/BuilderService.ts'
import { CrashedEntitiesService } from '../../services/CrashedEntitiesService.ts'
import { desk } from '../../services/desk.ts'
import { system } from '../../services/system.ts'

const turns = new Turns()

/**
 * Tells of the work that a crash or a power cut has left in no file; its teacher may not know where to look for it. Once
 * is enough: from then on it stands in Apps.
 */
export function offerUnsavedWork(): Promise<void> {
  return turns.take(offerOwnWork)
}

async function offerOwnWork(): Promise<void> {
  const teacher = await desk.getOwner()
  const title = i18n.components.panels.Apps.continueCrashedSessionConfirmTitle
  for (const kind of Object.keys(ENTITY_EXTENSIONS) as EntityKind[]) {
    const crashed = await CrashedEntitiesService.getCrashedEntities(kind)
    for (const { containerFolder, fileName, filePath, isOffered, owner } of crashed) {
      if (filePath || isOffered || (owner && owner !== teacher)) continue
      const message = i18n.notifications.whiteboardRecovered.message.replace('{0}', () => fileName)
      await system.notify({ title, message })
      await entities.updateExtractedEntity(kind, { containerFolder, isOffered: true })
    }
  }
}
