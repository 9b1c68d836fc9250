/*
 * Checks the count lines and the button label that GoogleImport derives from a class summary, with
 * the service call replaced by a fixed answer.
 */
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { ClassService } from '../../services/ClassService.ts'
import { GoogleImport } from './GoogleImport.ts'

// Fills the shared texts that the store reads whenever a line or label is computed; the expected
// strings below are these.
Object.assign(lang, root)

// The third row shows the subtraction: three imported less one ended leaves two to sync. The last
// has nothing to do, yet still gets a line saying so, and no button.
test.each([
  [1, 0, 0, ['1 class to import'], 'Import class'],
  [1, 1, 0, ['1 class to import', '1 class to sync'], 'Import and sync classes'],
  [0, 3, 1, ['2 classes to sync'], 'Sync classes'],
  [0, 1, 1, ['0 classes to import'], undefined],
])('%i new, %i imported, %i of them ended', async (fresh, imported, ended, countLines, buttonLabel) => {
  const summary = {
    newGoogleClassesNotImported: fresh,
    importedIntoOv: imported,
    importedGoogleClassesNotActive: ended,
  }
  vi.spyOn(ClassService, 'getGoogleClassroomSummary').mockResolvedValue(summary)
  const store = new GoogleImport()
  await store.updateClassSummary()
  expect([store.countLines, store.buttonLabel]).toEqual([countLines, buttonLabel])
})
