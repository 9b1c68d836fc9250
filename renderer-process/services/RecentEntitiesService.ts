import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import type { RecentFile } from '#main-process/services/entities/recentEntities.ts'
import { fileNameOf } from '../utils/fileName.ts'
import { entities } from './BuilderService.ts'
import { CrashedEntitiesService, type CrashedEntity } from './CrashedEntitiesService.ts'

export interface RecentEntity extends RecentFile {
  fileName: string
  type: EntityKind
  /** Changes of an earlier session were never saved into the file. */
  crashed?: true
  crashedEntity?: CrashedEntity
  /** The work is in its working copy alone: it was never saved, or its file has been moved or deleted. */
  isWithoutFile?: true
}

/** The files that the teacher used last, newest first, and the unsaved work that is in none of them. */
export const RecentEntitiesService = {
  async getRecentEntities(kind: EntityKind): Promise<RecentEntity[]> {
    const [crashed, files] = await Promise.all([
      CrashedEntitiesService.getCrashedEntities(kind),
      entities.listRecentFiles(kind),
    ])
    const crashedByPath = new Map(crashed.map((entity) => [entity.filePath, entity]))
    const known = new Set(files.map(({ filePath }) => filePath))
    const rest = await Promise.all(
      crashed
        .filter(({ filePath }) => !known.has(filePath))
        .map(async (crashedEntity): Promise<RecentEntity> => {
          const { accessDate, fileName, filePath } = crashedEntity
          const isAtHand = await entities.isAtHand(filePath)
          const work = { filePath, accessDate, fileName, type: kind, crashed: true, crashedEntity } as const
          return isAtHand ? work : { ...work, isWithoutFile: true }
        }),
    )
    const recent = files.map((file): RecentEntity => {
      const crashedEntity = crashedByPath.get(file.filePath)
      return {
        ...file,
        fileName: fileNameOf(file.filePath),
        type: kind,
        ...(crashedEntity && { crashed: true, crashedEntity }),
      }
    })
    return [...rest, ...recent]
  },

  addToRecentEntitiesList: entities.addToRecentEntitiesList,
}
