/*
 * Leaves the open builder, creates an entity of the wanted kind and loads it from its new
 * container folder. Failures of the creation are shown rather than thrown to the caller.
 */
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { logService } from '#common/LogService.ts'
import { BuilderService } from '../../services/BuilderService.ts'
import { showFailure } from '../../services/showFailure.ts'
import { EntityUtils, leaveBuilder } from '../../utils/EntityUtils.ts'

/** Starts a new lesson, activity or assessment, unless the teacher stays with what is open. */
export async function createEntity(kind: EntityKind, onEntityOpen: () => unknown): Promise<void> {
  // A rejection counts as having left, so a builder that fails to answer can't block new work.
  // Only a falsy answer stops here, before anything is created.
  const hasLeft = await leaveBuilder().catch((error) => {
    logService.warn('createEntity -> the builder did not answer as it should', error)
    return true
  })
  if (!hasLeft) return
  try {
    const { entityContainerFolder } = await BuilderService.createNewEntityExtracted(kind)
    EntityUtils.loadEntityInOrvanta(kind, entityContainerFolder, '', onEntityOpen)
  } catch (error) {
    await showFailure('createEntity', error)
  }
}
