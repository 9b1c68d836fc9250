/*
 * Builds the paths, below the user data folder, of a kind's working copies and of the two JSON
 * lists kept beside them. The folder names come from ENTITY_FOLDERS, so a kind's copies and lists
 * share one root. Nothing here creates a path or checks that it exists.
 */
import { join } from 'node:path'
import { ENTITY_FOLDERS } from '#common/entities/ENTITY_FILES.ts'
import { plainName } from '#common/entities/entityNames.ts'
import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { application } from '#common/shell/application.ts'

/** Where all working copies of a kind lie, each in a container folder of its own. */
export function getExtractedEntityContainer(kind: EntityKind): string {
  const { root, extracted } = ENTITY_FOLDERS[kind]
  return join(application().info.paths.userData, root, extracted)
}

export function getContainerFolder(kind: EntityKind, containerFolder: string): string {
  // The name can come straight from a page's call, so it goes through plainName before it becomes
  // part of a path.
  return join(getExtractedEntityContainer(kind), plainName(containerFolder))
}

export function getExtractedEntityListFile(kind: EntityKind): string {
  return join(application().info.paths.userData, ENTITY_FOLDERS[kind].root, 'extracted.json')
}

export function getRecentEntitiesFile(kind: EntityKind): string {
  return join(application().info.paths.userData, ENTITY_FOLDERS[kind].root, 'recent.json')
}
