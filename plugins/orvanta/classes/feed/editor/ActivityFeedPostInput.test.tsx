// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test } from 'vitest'
import { render } from '#builder/testing/render.ts'
import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { FeedMemberSchema, FeedPostSchema } from '../model/feedRecords.ts'
import { ActivityFeedPostInput } from './ActivityFeedPostInput.tsx'
import { describeText } from './describeText.ts'
import { PostDraft } from './PostDraft.ts'

/**
 * `type` decides how the notes treat a recipient: SECTION is a whole class, GROUP a smaller
 * circle, PARENT somebody reached by mail.
 */
const maths = FeedMemberSchema({ id: 'maths', type: 'SECTION', displayName: 'Maths 5B' })
const blueTable = FeedMemberSchema({ id: 'blue', type: 'GROUP', displayName: 'Blue table' })
const ilka = FeedMemberSchema({ id: 'ilka', type: 'PARENT', firstName: 'Ilka', lastName: 'Novak' })

test('a post for a group tells that its class sees it, too', async () => {
  const draft = new PostDraft()
  draft.set({ defaultRecipients: [maths, blueTable] })
  // The notes wait for `hasChanges`, so the draft gets a text as well as recipients.
  draft.changeText(describeText('<p>Your corrected plan is below.</p>', ''))
  await render(<ActivityFeedPostInput draft={draft} members={[maths, blueTable]} />)
  expect(document.body.textContent).toContain('Everybody in Maths 5B will see this, too.')
})

test('a recipient who is typed and not chosen holds the post back, and Enter takes the only match', async () => {
  // Tenant features are global and decide whether mail is promised, so the tests that check this
  // set their own.
  AppConfig.tenantFeatures = [FEATURES.SHARING.EMAIL]
  const draft = new PostDraft()
  draft.set({ defaultRecipients: [maths] })
  draft.changeText(describeText('<p>Amara was ill today.</p>', ''))
  await render(<ActivityFeedPostInput draft={draft} members={[maths, ilka]} />)
  const field = document.querySelector<HTMLInputElement>('.ov-choice__input')!
  const { parentsNotMeant, parentsGetMail } = lang.feedPost.reach
  // Ilka is among the members but not yet a recipient, hence the note that parents aren't meant.
  expect(document.body.textContent).toContain(parentsNotMeant)

  await act(async () => field.focus())
  await act(async () => typeText(field, 'ilka'))
  await act(async () => field.blur())
  // Leaving the field neither drops the typed name nor chooses it, and the draft can't be posted.
  expect([draft.canPost, field.value]).toEqual([false, 'ilka'])
  expect(document.body.textContent).toContain('Choose "ilka" from the list')

  await act(async () => field.focus())
  await act(
    async () =>
      void field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })),
  )
  expect([draft.canPost, draft.recipients.map(({ id }) => id)]).toEqual([true, ['maths', 'ilka']])
  // One class among two recipients brings the class note, and the parent now chosen swaps the
  // other note for the one on mail.
  expect(document.body.textContent).toContain(`Everybody in Maths 5B will see this, too. ${parentsGetMail}`)
  expect(document.querySelector('[role=listbox]')).toBeNull()

  await act(async () => field.click())
  // The last entry is Ilka, who is chosen already, so the click takes her out again and closes the
  // list.
  const entry = [...document.querySelectorAll<HTMLElement>('[role=option]')].at(-1)!
  await act(async () => entry.click())
  expect([draft.recipients, document.querySelector('[role=listbox]')]).toMatchObject([[maths], null])
})

// With Maths alone the note would be that parents aren't meant, with Ilka that they get mail.
// Without the mail feature both give way to the same text, and no other note joins it.
test.each([[[maths]], [[ilka]]])('where the school sends no mail, a post promises parents none', async (recipients) => {
  AppConfig.tenantFeatures = []
  const draft = new PostDraft()
  draft.chooseRecipients(recipients)
  draft.changeText(describeText('<p>The trip is on Friday.</p>', ''))
  await render(<ActivityFeedPostInput draft={draft} members={[maths, ilka]} />)
  expect(document.querySelector('.help-block')?.textContent).toBe(lang.security.errorCodes['error.feed.no.mail'])
})

test.each([
  [
    'a changed post takes no more words while it is stored',
    FeedPostSchema({ text: '<p>Friday</p>', author: maths }),
    true,
  ],
  ['a new post stays open for the next one', undefined, false],
])('%s', async (_, edited, isClosed) => {
  const draft = new PostDraft(edited)
  draft.chooseRecipients([maths])
  draft.changeText(describeText('<p>Thursday</p>', ''))
  await render(<ActivityFeedPostInput draft={draft} members={[maths]} />)
  // Counts editable fields inside an inert ancestor, so 0 means that the text can still be typed
  // in.
  const countClosed = () => document.querySelectorAll('[inert] [contenteditable=true]').length
  expect(countClosed()).toBe(0)
  // These promises never settle, which holds the draft in its sending state for the check below.
  const host = { onPostClick: () => new Promise(() => {}), onPostEdited: () => new Promise(() => {}) }
  // `void` keeps `act` from waiting for a send that doesn't end.
  await act(async () => void draft.send(host))
  expect([draft.isSending, countClosed() > 0]).toEqual([true, isClosed])
})
