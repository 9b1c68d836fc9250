// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { Card } from '#lesson/model/Lesson.ts'
import { sampleLesson } from '#lesson/model/testing/sampleLesson.ts'
import type { BuilderStore } from '../page/BuilderStore.ts'
import { guests, type QuestionImportProps } from '../page/guests.ts'
import { render } from '../testing/render.ts'
import { QuestionImport } from './QuestionImport.tsx'

test('questions that come once their dialog was closed leave that for another card open', async () => {
  const dialogs: QuestionImportProps[] = []
  // Draws nothing and keeps the props of each render, so that `onImport` can be called later, out
  // of turn.
  Object.assign(guests, {
    LessonAssessmentImportModal(props: QuestionImportProps) {
      dialogs.push(props)
      return null
    },
  })
  const store = { activeTool: {}, closePanel: vi.fn(), lessonManager: { link: { reload: vi.fn() } } }
  for (const id of ['a1', 'a2']) {
    // A new object each time: QuestionImport compares tools by identity, not by their fields.
    store.activeTool = { name: 'IMPORT_LBA', cardId: id }
    const props = { lesson: sampleLesson(), card: { id } as Card }
    await render(<QuestionImport store={store as unknown as BuilderStore} {...props} />)
  }
  const [first, second] = dialogs
  // The dialog of a1 answers while the tool of a2 is open: one reload, no closing. The answer for
  // a2 then finds its own tool and closes it.
  first!.onImport({ importCount: 1 })
  expect([store.lessonManager.link.reload, store.closePanel].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
  second!.onImport({ importCount: 1 })
  expect(store.closePanel).toHaveBeenCalledOnce()
})
