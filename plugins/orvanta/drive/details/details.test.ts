// @vitest-environment happy-dom
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { ClassSessionController } from '#presenter/session/ClassSessionController.ts'
import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import { root } from '#strings/root.ts'
import { ConfirmWindow } from '#ui-kit/legacy/windows/ConfirmWindow.tsx'
import { prepareItem } from '../list/prepareItem.ts'
import type { RawResource } from '../services/DriveResource.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { type Subject, toggleLike } from './actionHandlers.tsx'
import { DriveItemActions } from './DriveItemActions.ts'
import { displayFields } from './displayFields.ts'
import { isEmailAddress, splitAddresses } from './emailAddresses.ts'
import { followPublishing } from './followPublishing.ts'
import { toFormValues, toSentValue } from './formValues.ts'
import { askForClass, confirmSharedEdit, mayMove } from './questions.tsx'

/**
 * Replaces the signed-in user as a whole, so the permissions of an earlier call don't add up with
 * the new ones.
 */
const signInWith = (...permissions: string[]) => (UserStore.user = UserSchema({ userType: 'STAFF', permissions }))

// The texts are copied into the shared `lang` object, since the code under test reads its wording
// from there. `void` matters in these hooks: Vitest would take a returned function for a cleanup.
beforeAll(() => void Object.assign(lang, root))
beforeEach(() => void signInWith('LESSON_ACCESS'))
// Spies and fake timers would otherwise leak into the next test, where a waiting promise might
// never go on.
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})

// Notes that are markup already come through unchanged. Plain text is escaped and wrapped in a
// paragraph, with each line break turned into a tag, so two of them give two.
test.each([
  ['keep their markup', '<ul><li>Bring <b>scissors</b></li></ul>', '<ul><li>Bring <b>scissors</b></li></ul>'],
  ['have all their signs, also from an older form', 'Bring scissors.\n\na<b', '<p>Bring scissors.<br><br>a&lt;b</p>'],
])('notes %s', (_, notes, edited) => {
  // Goes through both directions, from the stored item to the form and back to what is sent, so a
  // loss in either shows up.
  const values = toFormValues({ id: '1', objectType: 'LESSON', notes })
  expect(toSentValue(values, ['notes'])).toEqual({ notes: edited })
})

const ALL = { read: true, edit: true, copy: true, share: true, move: true }
/**
 * What somebody may do who reads an item without being allowed to change it or pass it on.
 */
const READER = { ...ALL, edit: false, share: false }

/**
 * Runs raw data through the same two steps as real items, sanitizing and preparing, so the tests
 * see derived properties too. `more` comes last and can override the defaults, such as the full
 * rights.
 */
const item = (objectType: string, more: RawResource = {}, source = 'user_drive'): Subject =>
  prepareItem(
    ResourceProviderService.sanitizeResource(
      { id: 'e', objectId: 'o', name: 'N', objectType, owner: true, rights: ALL, ...more },
      null,
      source,
    ),
  )

/**
 * Joins the names of the actions whose `capable` accepts the subject, in the order of the action
 * set. An action without `capable` is left out, as the empty array vanishes in `flatMap`.
 */
const offered = (subject: object) =>
  Object.values(DriveItemActions.actionSet())
    .flatMap(({ action, capable }) => (capable?.(subject as never) ? action : []))
    .join(' ')

// The items are made by functions because the table is built before the hooks have set the texts
// and the user. The pattern at the end takes out SHARE and PUBLISH where another action follows,
// so these rows don't cover them; SHARE_MICRO_COMMUNITY stays, as no space follows its first word.
test.each<[string, () => object, string]>([
  ['an own lesson', () => item('LESSON'), 'EDIT PREVIEW DELIVER EDIT_METADATA MOVE COPY DOWNLOAD PROTECT DELETE'],
  [
    "a colleague's protected lesson",
    () => item('LESSON', { rights: READER, protectedItem: true }),
    'PREVIEW DELIVER MOVE COPY DELETE',
  ],
  ['a protected PDF', () => item('PDF', { rights: READER, protectedItem: true }), 'PREVIEW MOVE COPY DOWNLOAD DELETE'],
  [
    'a link of the community',
    () => item('URL', { external: true, rights: { ...READER, move: false } }, 'user_community'),
    'ADD OPEN PREVIEW',
  ],
  [
    "another school's lesson",
    () => item('LESSON', { external: true, rights: { ...READER, move: false } }, 'tenant_community'),
    'ADD PREVIEW',
  ],
  [
    "another school's rubric",
    () => item('RUBRIC', { external: true, rights: { ...READER, copy: false, move: false } }, 'user_repo'),
    'PREVIEW',
  ],
  [
    'a shared folder, for its maker',
    () => item('MICRO_COMMUNITY', {}, 'shared_category'),
    'OPEN EDIT_METADATA SHARE_MICRO_COMMUNITY COPY DELETE',
  ],
  [
    'a cloud document without a file',
    () => item('UNKNOWN', { external: true, rights: undefined }, 'googledrive'),
    'ADD',
  ],
  [
    'two, of which one is locked',
    () => ({ items: [item('PNG'), item('PNG', { rights: READER })] }),
    'MOVE COPY DELETE',
  ],
])('the actions for %s', (_, make, actions) =>
  expect(offered(make()).replace(/ (SHARE|PUBLISH)(?= )/g, '')).toBe(actions),
)

// An empty string means that none of the three actions is offered. A learning activity can be
// edited without any permission, but delivering it takes LESSON_ACCESS.
test.each([
  ['LESSON', [], ''],
  ['LESSON', ['ASSESSMENT_ACCESS'], ''],
  ['ASSESSMENT', ['ASSESSMENT_ACCESS'], 'EDIT DELIVER'],
  ['ASSIGNMENT', ['LESSON_ACCESS'], ''],
  ['ASSIGNMENT', ['TEACHER_ASSIGNMENT_ACCESS'], 'EDIT ASSIGN'],
  ['LEARNINGACTIVITY', [], 'EDIT'],
  ['LEARNINGACTIVITY', ['LESSON_ACCESS'], 'EDIT DELIVER'],
])('an own %s, for somebody who may only %j', (objectType, permissions, actions) => {
  // Overrides the user from `beforeEach`, who has LESSON_ACCESS and would spoil the rows without
  // it.
  signInWith(...permissions)
  expect(
    offered(item(objectType))
      .match(/EDIT(?!_)|DELIVER|ASSIGN/g)
      ?.join(' ') ?? '',
  ).toBe(actions)
})

// The signed-in user still has LESSON_ACCESS here, so it is being a student alone that removes the
// actions.
test('a student neither delivers nor downloads a lesson', () => {
  vi.spyOn(UserContext, 'isStudent').mockReturnValue(true)
  expect(offered(item('LESSON'))).not.toMatch(/DELIVER|DOWNLOAD/)
})

test('a like shows at once, and is taken back when it fails', async () => {
  vi.spyOn(ResourceProviderService, 'like').mockRejectedValue(new Error('down'))
  const shown: unknown[] = []
  // Records the entry of every report in turn. The event name is ignored, which is why an empty
  // EVENTS is enough.
  const trigger = (_: string, details: object = {}) => void shown.push((details as { item: Subject }).item.driveEntry)
  // The empty entry stands for no likes, so the first report has to show 1 and the second has to
  // return to 0.
  await toggleLike(item('PNG', { driveEntry: {} }), { trigger, EVENTS: {} as never })
  expect(shown).toEqual([
    { likesCount: 1, liked: true },
    { likesCount: 0, liked: false },
  ])
})

test('grades stand in the order of their numbers, and the user is no colleague of their own', () => {
  vi.spyOn(UserContext, 'personId').mockReturnValue('me')
  // Sorted as text, 10 and 11 would come before 9. K is no number and ranks as 0, which puts it in
  // front.
  const gradeLevels = ['10', '9', 'K', '11'].map((name) => ({ id: name, name }))
  // Three users have access, but one of them is the user, so the expected count is 2.
  const users = ['me', 'a', 'b'].map((id) => ({ userId: id, personId: id, name: id }))
  expect(displayFields(item('PNG', { driveEntry: { gradeLevels, users } }), true)).toMatchObject({
    gradeLevelString: 'K, 9, 10, 11',
    shareMode: 'Colleagues with access: 2',
  })
})

// Each row gives the answers in turn, the number of requests expected within twenty seconds, and
// the product ids reported.
test.each([
  ['is published at the third question', ['', '', 'PUBLISHED'], 3, [7]],
  ['never ends', [], 20, []],
])('a publishing that %s', async (_, answers, requests, products) => {
  vi.useFakeTimers()
  const ask = vi.spyOn(ResourceProviderService, 'getResourcePublishStatus')
  // Once the answers have run out, the status is empty, which keeps the second row waiting for as
  // long as the clock runs.
  ask.mockImplementation(async () => ({ status: answers.shift() ?? '', productId: 7 }))
  const published: unknown[] = []
  followPublishing('tracker', (id) => published.push(id))
  // Moves the fake clock on and lets the promises between the timers settle; a plain advance would
  // not wait for the answers. The first row also proves that the asking stops after success, with
  // 3 requests and not 20.
  await vi.advanceTimersByTimeAsync(20_000)
  expect([ask.mock.calls.length, published]).toEqual([requests, products])
})

test('recipients are split at commas, and each needs a whole domain', () => {
  // Five pieces become three: the blank one is dropped, the repeated one is kept once, and the
  // spaces around them go. A numeric host in brackets passes, a host name without a dot doesn't.
  const addresses = splitAddresses(' a@b.org ,, c.d@[10.0.0.1], e@host, a@b.org')
  expect(addresses.map((address) => [address, isEmailAddress(address)])).toEqual([
    ['a@b.org', true],
    ['c.d@[10.0.0.1]', true],
    ['e@host', false],
  ])
})

test('whoever presses Play again while it waits is asked for a class only once', async () => {
  // Stays pending until the test resolves it, so the second question is sure to come while the
  // first still waits.
  const classes = withResolvers<{ data: never[] }>()
  vi.spyOn(ResourceProviderService, 'getMyClasses').mockReturnValue(classes.promise as never)
  const first = askForClass('Play')
  expect(await askForClass('Play')).toBeNull()
  classes.resolve({ data: [] })
  // With no classes to choose from, the answer is an empty string and not null, so playing goes
  // on. The last call proves that the block is lifted once the first has been answered.
  expect([await first, await askForClass('Play')]).toEqual(['', ''])
})

test.each([
  ['connected', { sectionId: 'b', sectionName: 'Maths 6B' }, 0, 'Maths 6B 0 connected', 'Physics 8A'],
  ['open to guests, and has some,', {}, 12, 'Open Class 12 connected', 'Physics 8A'],
  ['taught last', {}, 0, 'Physics 8A', 'Without a class'],
])('the class that is %s comes first', async (_, session, guests, first, last) => {
  // The ids are a, b and c, so the session's section b is Maths 6B, and the class taught last is
  // Physics 8A. The three rows thus show that a connected class and an open one with guests both
  // go before the class taught last.
  const classes = ['Maths 6A', 'Maths 6B', 'Physics 8A'].map((displayName, index) => {
    return { id: 'abc'[index]!, title: '', displayName, rosterType: { id: '' }, isLastTaught: index === 2 }
  })
  vi.spyOn(ResourceProviderService, 'getMyClasses').mockResolvedValue({ data: classes } as never)
  vi.spyOn(ClassSessionController, 'getSession').mockResolvedValue(session)
  Object.assign(ClassSessionStore, { connectedUsers: Array(guests).fill({}) })
  // Not awaited, because the promise waits for a choice in the window, which the test reads in the
  // meantime.
  void askForClass('Fractions')
  const names = () => Array.from(document.querySelectorAll('.list-item'), ({ textContent }) => textContent)
  await vi.waitFor(() => expect([names()[0], names().at(-1)]).toEqual([first, last]))
  expect(document.querySelector('h2')?.textContent).toBe('Play "Fractions" with')
  // Closes the question at the end, since one left waiting would make a later `askForClass` answer
  // null.
  const cancel = [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Cancel')
  cancel?.click()
})

test('whoever edits what colleagues’ classes have as homework reads which, and who else sees the team’s work', async () => {
  // The window closes without a yes, so whatever is asked counts as declined.
  const asked = vi.spyOn(ConfirmWindow, 'show').mockReturnValue({ closed: Promise.resolve() } as never)
  const find = vi.spyOn(ResourceProviderService, 'findFollowingClasses')
  const ask = async (classes: Promise<string[]>, sourceType = 'shared_category') => {
    // Forgets the earlier calls but keeps the mocked return value. Without this, `lastCall` could
    // give the message of the previous question where none was asked.
    asked.mockClear()
    find.mockReturnValueOnce(classes as never)
    await confirmSharedEdit({ id: 'e', name: 'Root diary', sourceType })
    return asked.mock.lastCall?.[0]?.msg
  }
  const homework = /homework for .*Bio 7A.* and .*Bio 7C.*Make a copy/
  expect(await ask(Promise.resolve(['Bio 7A', 'Bio 7C']))).toMatch(homework)
  // A failed lookup drops the part about homework, yet the warning that others will see the
  // changes remains.
  expect(await ask(Promise.reject('the network'))).toMatch(/will see your changes\.$/)
  const own = await ask(Promise.resolve(['Bio 7A', 'Bio 7C']), 'user_drive')
  expect(own).toMatch(homework)
  expect(own).not.toContain('shared folder')
  // An own item that no class follows needs no question at all.
  expect(await ask(Promise.resolve([]), 'user_drive')).toBeUndefined()
})

test('whoever leaves the drive before the school has answered isn’t taken to the lesson', async () => {
  vi.spyOn(ResourceProviderService, 'findFollowingClasses').mockImplementation(async () => {
    // Stands for the user leaving while the lookup runs. The answer must then be false, as `edit`
    // navigates on true.
    AppRouter.pagesLeft++
    return []
  })
  expect(await confirmSharedEdit({ id: 'e', name: 'Root diary' })).toBe(false)
})

test('who drags something to others is asked first, and so is whoever takes it from a team', async () => {
  const asked = vi.spyOn(ConfirmWindow, 'show').mockReturnValue({ closed: Promise.resolve() } as never)
  const inTeam = (sharedCategoryId: string) => ({ sourceType: 'shared_category', sharedCategoryId })
  const own = { sourceType: 'user_drive' }
  const ask = async (item: object, folder: object, dragged: boolean) => {
    asked.mockClear()
    // The mocked window never gives a yes, so a move is allowed exactly when no question was put.
    expect(await mayMove([item], folder, { dragged })).toBe(asked.mock.calls.length === 0)
    const msg = String(asked.mock.lastCall?.[0]?.msg ?? '')
    return [/^Everybody in/.test(msg), /other members/.test(msg)]
  }
  // Moving within one team needs no question even when dragged. Below, an own item is asked about
  // only if dragged, taking one out of a team is asked about in any case, and dragging from team b
  // to team a brings both warnings in one message.
  expect(await ask(inTeam('a'), inTeam('a'), true)).toEqual([false, false])
  expect(await ask(own, inTeam('a'), true)).toEqual([true, false])
  expect(await ask(own, inTeam('a'), false)).toEqual([false, false])
  expect(await ask(inTeam('b'), inTeam('a'), true)).toEqual([true, true])
  expect(await ask(inTeam('b'), own, false)).toEqual([false, true])
})
