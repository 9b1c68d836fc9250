import type { RecentFile } from '#main-process/services/entities/recentEntities.ts'
import type { EntityKind } from '../constants/RESOURCE_TYPES.ts'
import { fileNameOf } from '../utils/fileName.ts'
import { entities } from './BuilderService.ts'
import { CrashedEntitiesService, type CrashedEntity } from './CrashedEntitiesService.ts'

export interface RecentEntity extends RecentFile {
  fileName: string
  type: EntityKind
  /** Changes of an earlier session were never saved into the file. */
  crashed?: true
  crashedEntity?: CrashedEntity
}

/** The files that the teacher used last, newest first. */
export const RecentEntitiesService = {
  async getRecentEntities(kind: EntityKind): Promise<RecentEntity[]> {
    const [crashed, files] = await Promise.all([
      CrashedEntitiesService.getCrashedEntities(kind),
      entities.listRecentFiles(kind),
    ])
    const crashedByPath = new Map(crashed.map((entity) => [entity.filePath, entity]))
    return files.map((file) => {
      const crashedEntity = crashedByPath.get(file.filePath)
      return {
        ...file,
        fileName: fileNameOf(file.filePath),
        type: kind,
        ...(crashedEntity && { crashed: true, crashedEntity }),
      }
    })
  },

  addToRecentEntitiesList: entities.addToRecentEntitiesList,
}
