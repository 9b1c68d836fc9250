// @vitest-environment jsdom

import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { findButton } from '#builder/testing/render.ts'
import type { User } from '#foundation/records/UserSchema.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import type { Assignment } from '#tenant-server/contract/assignments.ts'
import { AssignmentService } from '../services/AssignmentService.ts'
import AssignmentBuilderPage from './AssignmentBuilderPage.ts'
import type { AssignmentTree } from './AssignmentTree.tsx'

// The indicator has no part in these tests, so it draws nothing.
vi.mock('#ui-kit/header/NetworkCheckIndicator.tsx', () => ({ NetworkCheckIndicator: () => null }))
// jsdom has no matchMedia. This one says no to each query, and as an EventTarget it accepts
// listeners.
globalThis.matchMedia = () => Object.assign(new EventTarget(), { matches: false }) as MediaQueryList

// The first read is refused and leaves the button disabled; a second `open` on the same page
// succeeds and enables it.
test('only an assignment that could be opened can be delivered', async () => {
  UserStore.user = { permissions: ['TEACHER_ASSIGNMENT_ACCESS'] } as User
  const refusal = { status: 403, responseJSON: { errorMsgKeys: ['error.not.allowed'] } }
  const fetch = vi.spyOn(AssignmentService, 'getFullyLoadedAssignment').mockRejectedValueOnce(refusal)
  const page = new AssignmentBuilderPage({ params: ['plants'] })
  // Registered before the page is rendered, so it is destroyed even if an expectation fails.
  onTestFinished(() => act(async () => page.destroy()))
  await act(async () => void page.render())
  await vi.waitFor(() => expect(page.state).toBe('refused'))
  expect(findButton('Deliver')?.disabled).toBe(true)

  // Only the header matters from here on, so the assignment itself isn't drawn.
  vi.spyOn(page, '_renderEntity').mockReturnValue()
  fetch.mockResolvedValueOnce({ id: 'plants', objectType: 'ASSIGNMENT' } as Assignment)
  await act(() => page.open())
  expect(findButton('Deliver')?.disabled).toBe(false)
})

/**
 * Each name also serves as id and objectId, so a resource added by name matches the one in a later
 * answer. Without names the list is empty.
 */
function withResources(...names: string[]) {
  const resources = names.map((name) => ({ id: name, objectId: name, name, objectType: 'LESSON' }))
  return { id: 'plants', name: 'Plants', objectType: 'ASSIGNMENT', resources } as unknown as Assignment
}

async function openPlants() {
  UserStore.user = { permissions: ['TEACHER_ASSIGNMENT_ACCESS'] } as User
  // This answer holds for every read until a test puts another in its place.
  const fetch = vi.spyOn(AssignmentService, 'getFullyLoadedAssignment').mockResolvedValue(withResources())
  const page = new AssignmentBuilderPage({ params: ['plants'] })
  onTestFinished(() => act(async () => page.destroy()))
  await act(async () => void page.render())
  // Reads the tree at each call, so a test sees its present state and not a copy from the start.
  const nodes = () => [...page.module.leftPanel.source.all()].map((node) => node.get('name'))
  // The node shows that the assignment has been loaded; only then is there a tree to add to.
  await act(() => vi.waitFor(() => expect(nodes()).toContain('Instructions')))
  const tree = page.module.leftPanel as AssignmentTree
  return {
    ...{ fetch, page, nodes },
    // Goes straight into the tree. The mocked service learns nothing of it, so a test sets the
    // next answer itself.
    add: (name: string) => act(async () => tree.onResourceAdded(withResources(name).resources![0]!)),
    comeBack: () => act(async () => void document.dispatchEvent(new Event('visibilitychange'))),
  }
}

test('a resource that is added while an earlier state is still being read stays', async () => {
  const { fetch, nodes, add, comeBack } = await openPlants()
  const { promise: late, resolve: answer } = withResolvers<Assignment>()
  // The first read hangs until `answer` is called, and those after it know both resources.
  fetch.mockReturnValueOnce(late).mockResolvedValue(withResources('Leaves', 'Roots'))
  await comeBack()
  await add('Roots')
  // This answer is older than the adding of 'Roots' and lacks it. Taken as it is, it would remove
  // the node.
  await act(async () => answer(withResources('Leaves')))
  await act(() => vi.waitFor(() => expect(nodes()).toContain('Leaves')))
  expect(nodes()).toContain('Roots')
})

test('coming back shows a resource that another window has added, but not while something is being written', async () => {
  const { fetch, page, nodes, add, comeBack } = await openPlants()
  await add('Roots')
  fetch.mockResolvedValue(withResources('Roots'))

  // Opening the empty rubric anew would ask for one.
  const prompt = vi.spyOn(page.module, 'prompt').mockResolvedValue(undefined as never)
  await act(async () => page.module.leftPanel.selectItem('rubric'))
  const { rightPanel } = page.module
  // Forgets what selecting the rubric may have asked, so that only prompts caused by a refresh
  // count below.
  prompt.mockClear()
  // Closed by hand, to see that a refresh doesn't open the folder again.
  await act(async () => Object.assign(page.module.leftPanel.findItemById('resources')!, { expanded: false }))
  await comeBack()
  fetch.mockResolvedValue(withResources('Roots', 'Leaves'))
  // Stands for a change in the panel that isn't saved yet: the next return must leave the tree as
  // it is.
  rightPanel!.isDirty = () => true
  await comeBack()
  expect(nodes()).not.toContain('Leaves')
  rightPanel!.isDirty = () => false
  await comeBack()
  await act(() => vi.waitFor(() => expect(nodes()).toContain('Leaves')))
  expect(page.module.leftPanel.findItemById('resources')?.expanded).toBe(false)
  expect([page.module.rightPanel, prompt.mock.calls]).toEqual([rightPanel, []])
  // 'Roots' is now missing from the answer and 'Stems' is new, so one refresh has to remove, keep
  // and add, in the order of the answer.
  fetch.mockResolvedValue(withResources('Leaves', 'Stems'))
  await comeBack()
  await act(() => vi.waitFor(() => expect(nodes().slice(-2)).toEqual(['Leaves', 'Stems'])))
  expect(nodes()).not.toContain('Roots')
})
