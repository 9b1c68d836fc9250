import type { EntityKind } from '#common/entities/RESOURCE_TYPES.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { showSaveError } from './lesson/lessonDialogs.ts'

/**
 * For what is written without a wish of the teacher. She hears once that changes are in no working copy, and again only
 * after a write that went well. Resolves with whether this one did.
 */
export function createUnaskedWriter(
  kind: EntityKind,
  isWhiteboard = () => false,
): (write: () => Promise<unknown>) => Promise<boolean> {
  let isTold = false
  return async (write) => {
    try {
      await write()
      isTold = false
      return true
    } catch (error) {
      if (isTold) return false
      isTold = true
      logService.error(`createUnaskedWriter -> ${kind}`, error)
      const title = isWhiteboard() ? '' : i18n.components.panels.Apps[`${kind}SaveErrorTitle`]
      void showSaveError(error, { title, isWhiteboard: isWhiteboard(), isUnasked: true })
      return false
    }
  }
}
