import type { ExtractedEntity } from '#main-process/services/entities/extractedEntities.ts'
import { whiteboardHashKey, whiteboardLessonHash } from '../constants/BUILDER_ROUTES.ts'
import type { EntityKind } from '../constants/RESOURCE_TYPES.ts'
import { host } from '../host.ts'
import { fileNameOf } from '../utils/fileName.ts'
import { BuilderService, entities } from './BuilderService.ts'
import { logService } from './LogService.ts'

export interface CrashedEntity extends ExtractedEntity {
  fileName: string
}

/** Working copies that a session left behind: the changed ones of saved files that no window shows. */
export const CrashedEntitiesService = {
  async getCrashedEntities(kind: EntityKind): Promise<CrashedEntity[]> {
    try {
      const extracted = (await entities.getExtractedEntities(kind)).filter(
        ({ filePath, dirty }) => filePath !== '' && dirty,
      )
      if (extracted.length === 0) return []
      const current = await BuilderService.getCurrentEntity().catch(() => undefined)
      const presented = host.windows.shared.get(whiteboardHashKey)
      return extracted
        .filter(({ containerFolder }) => whiteboardLessonHash(containerFolder) !== presented)
        .filter(({ containerFolder }) => containerFolder !== current?.containerFolder)
        .map((entity) => ({ ...entity, fileName: fileNameOf(entity.filePath) }))
    } catch (error) {
      logService.error('CrashedEntitiesService -> getCrashedEntities', error)
      return []
    }
  },
}
