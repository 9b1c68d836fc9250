import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { logService } from '#common/LogService.ts'
import { whiteboardHashKey, whiteboardLessonHash } from '#common/shell/BUILDER_ROUTES.ts'
import { i18n } from '#common/shell/i18n.ts'
import type { ExtractedEntity } from '#main-process/services/entities/extractedEntities.ts'
import { host } from '../host.ts'
import { fileNameOf } from '../utils/fileName.ts'
import { BuilderService, entities } from './BuilderService.ts'

export interface CrashedEntity extends ExtractedEntity {
  fileName: string
}

/** Working copies that a session left behind: the changed ones that no window shows. Whiteboards become files by themselves. */
export const CrashedEntitiesService = {
  async getCrashedEntities(kind: EntityKind): Promise<CrashedEntity[]> {
    try {
      const extracted = (await entities.getExtractedEntities(kind)).filter(
        ({ dirty, isWhiteboard }) => dirty && !isWhiteboard,
      )
      if (extracted.length === 0) return []
      const current = await BuilderService.getCurrentEntity().catch(() => undefined)
      const presented = host.windows.shared.get(whiteboardHashKey)
      const left = extracted
        .filter(({ containerFolder }) => whiteboardLessonHash(containerFolder) !== presented)
        .filter(({ containerFolder }) => containerFolder !== current?.containerFolder)
      return await Promise.all(left.map(async (entity) => ({ ...entity, fileName: await nameOf(kind, entity) })))
    } catch (error) {
      logService.error('CrashedEntitiesService -> getCrashedEntities', error)
      return []
    }
  },
}

/** Work that was never saved has only the title that it began with or got since. */
async function nameOf(kind: EntityKind, { containerFolder, filePath }: ExtractedEntity): Promise<string> {
  return (
    fileNameOf(filePath) ||
    // One that can't be read must not hide the others.
    (await entities.readTitle(kind, containerFolder).catch(() => '')) ||
    i18n.components.panels.Apps[`${kind}InfoLabel`]
  )
}
