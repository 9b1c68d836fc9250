import { BUILDER_COMMANDS, type BuilderCommand, GENERAL_FAILURE } from '#common/shell/BUILDER_COMMANDS.ts'
import type { Card } from '#common/shell/messages.ts'
import type { EntityService } from '#main-process/services/entities/entityServices.ts'
import { host } from '../host.ts'
import { callbackPromise } from '../utils/callbackPromise.ts'
import { openEntity } from './openEntity.ts'

/** Working copies are files, and main alone writes them. */
export const entities = host.service<EntityService>('entities')

/** A page that hangs must not keep the others waiting. */
const longestWait = 5000

/**
 * Makes, lists and removes the working copies of files, and talks to the window in which they are edited. The pages that
 * edit lessons make and rewrite theirs; everything else is for the shell's own pages.
 */
export const BuilderService = {
  getActiveCards: () => ask<Card[]>(BUILDER_COMMANDS.ACTIVE_CARDS, longestWait),
  /** Waits as long as the teacher takes to answer a question for unsaved changes. */
  exitBuilder: () => ask<object>(BUILDER_COMMANDS.EXIT),
  getCurrentEntity: () => ask<{ containerFolder: string }>(BUILDER_COMMANDS.CURRENT_ENTITY, longestWait),

  unzipEntity: entities.unzipEntity,
  createNewEntityExtracted: entities.createNewEntityExtracted,
  generateExtractedLesson: openEntity.generateExtractedLesson,
  overwriteLessonJson: openEntity.overwriteLessonJson,
  updateExtractedLesson: (entry: Parameters<EntityService['updateExtractedEntity']>[1]) =>
    entities.updateExtractedEntity('lesson', entry),
  setExtractedEntities: entities.setExtractedEntities,
  clearExtractedEntity: entities.clearExtractedEntity,
  isCrashedEntity: entities.isCrashedEntity,
  generateLessonFromImages: entities.generateLessonFromImages,
}

function ask<Result>({ commandType, success, failure }: BuilderCommand, timeoutMs?: number): Promise<Result> {
  const content = { commandType, commandOptions: {} }
  return callbackPromise('builder-command', 'builder-answer', GENERAL_FAILURE, content, success, failure, timeoutMs)
}
