// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { type FolderContents, dialogTexts as texts } from '#host/dialogQuestions.ts'
import { FileDialog } from './FileDialog.tsx'

// React's act expects this flag, and warns about the environment without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

test('who saves before the chosen folder is shown saves there, and not into the one before', async () => {
  const stick = withResolvers<void>()
  const service = {
    question: vi.fn(),
    async list(path: string): Promise<FolderContents> {
      // Only the stick's listing hangs. The one of /home comes at once, so the dialog already
      // shows a folder when the place is pressed.
      if (path === '/stick') await stick.promise
      return { path, parent: undefined, entries: [] }
    },
    describe: async (folder: string, name: string) => ({ path: `${folder}/${name}`, isThere: false }),
    makeFolder: vi.fn(),
    answer: vi.fn(),
  }
  const question = {
    ...{ type: 'saveFile' as const, title: 'Save', folder: '/home', fileName: 'Plan.ovl', filters: [], texts },
    places: [{ name: 'Stick', path: '/stick' }],
  }
  const page = document.body.appendChild(document.createElement('div'))
  const root = createRoot(page)
  await act(async () => root.render(<FileDialog question={question} service={service} onDidCancel={vi.fn()} />))
  await act(async () => page.querySelector<HTMLElement>('.dialog__places button')!.click())
  // The dialog still shows /home, so the button is enabled; the submission then waits for the
  // listing of /stick, and nothing may be answered until it comes.
  await act(async () => page.querySelector<HTMLElement>('[type=submit]')!.click())
  expect(service.answer).not.toHaveBeenCalled()
  await act(async () => stick.resolve())
  // The folder comes from the awaited listing and the name from the question, which describe joins
  // to /stick/Plan.ovl.
  expect(service.answer).toHaveBeenCalledExactlyOnceWith('/stick/Plan.ovl')
})
