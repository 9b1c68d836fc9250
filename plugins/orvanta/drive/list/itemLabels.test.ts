// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { root } from '#strings/root.ts'
import { dataOf } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { ResourceListService } from '../services/ResourceListService.ts'
import { placeOf } from './itemLabels.ts'

// folderName reads lang.drive.actions.labels before it looks at a name, so the texts must be in
// place even for plain folder names.
Object.assign(lang, root)

test('a search tells the lessons of a course from those of its copy for the next year', async () => {
  const { server, signIn } = await openTestPage()
  await signIn()
  const teacher = await server.signIn('teacher')
  const { id: courseId } = await dataOf(teacher, 'POST /course/create', { name: 'Maths' })
  const unit = { name: 'Unit 1', duration: 1, parentCategoryObjectId: courseId }
  const { id: parentId } = await dataOf(teacher, 'POST /unit/create', unit)
  await dataOf(teacher, 'POST /drive/createEmptyItem', { name: 'Halves again', objectType: 'LESSON', parentId })
  const { id: categoryId } = await dataOf(teacher, 'POST /drive/createFolder', { name: 'Next year' })
  // The first copy lands beside the original and comes out as "Maths (2)"; the second goes into
  // "Next year" and keeps the name "Maths".
  for (const more of [{}, { categoryId }]) await dataOf(teacher, 'POST /drive/copy', { idList: [courseId], ...more })
  const { data } = await ResourceListService.searchDrive({ searchString: 'Halves again', filter: { allDrive: true } })
  // Sorted, as the order of the results doesn't matter here. In "Next year" the course lies at
  // index 2 or deeper, so placeOf starts one step above it.
  expect(data.map(placeOf).sort()).toEqual(['Maths (2) › Unit 1', 'Maths › Unit 1', 'Next year › Maths › Unit 1'])
})
