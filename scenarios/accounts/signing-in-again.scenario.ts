/*
 * Lets the session end or change hands under an open page and checks that the work on it survives.
 * In the first scenario another student signs in in the same browser, in the second the teacher is
 * signed out between two edits. In both, the next request brings up a sign-in dialog, and what was
 * waiting is sent once the first user is back.
 */
import { menuItem, openBuilder, openCardMenu, untilSaved } from '../support/builderPage.ts'
import { feedOf, mathsRoute } from '../support/feedPage.ts'
import { expect, findBarriers, PASSWORD, scenario, takePicture } from '../support/harness.ts'
import { storedCards, storeLesson } from '../support/stagePage.ts'

scenario(
  'what stands on a page stays its user’s, whoever signs in in the same browser',
  async ({ visit, signIn, school }) => {
    const page = await visit({ as: 'student1', route: mathsRoute(school) })
    const { comment, post } = feedOf(page)
    const puzzle = post('Puzzle of the week')
    await puzzle.getByRole('textbox', { name: 'Add a comment…' }).fill('Is it seven?')
    // The browser now belongs to student2, while the open page still shows what student1 has
    // begun.
    await signIn(page, 'student2')
    await comment(puzzle, 'Is it seven?')

    const dialog = page.getByRole('dialog', { name: 'Student sign-in' })
    await dialog.getByText('Your session has expired').waitFor()
    await takePicture(page, 'accounts/signing in again')
    expect(await findBarriers(page)).toEqual([])
    expect(await dialog.getByLabel('User name').inputValue()).toBe('student1')
    // The keys go to whatever has the focus, so this also proves that the dialog put it on the
    // password, with the name filled in already.
    await page.keyboard.type(PASSWORD)
    await page.keyboard.press('Enter')
    await dialog.waitFor({ state: 'detached' })
    await puzzle.getByRole('listitem').getByText('Is it seven?').waitFor()
    await takePicture(page, 'accounts/signed in again')
    // One row by student1 shows that the comment was neither sent under the other name nor sent
    // twice.
    const sql = `SELECT login FROM post_comment JOIN account ON account.id = author_id WHERE text LIKE '%seven%'`
    expect(school.db.all(sql)).toEqual([{ login: 'student1' }])
  },
)

scenario(
  'what is edited in a lesson after the sign-in has ended is saved once the teacher is back',
  async ({ visit, school }) => {
    const page = await visit({ as: 'teacher', route: 'drive' })
    const lesson = await storeLesson(page, [])
    await openBuilder(page, lesson)
    const duplicate = async () => {
      await openCardMenu(page, 1)
      await menuItem(page, 'Duplicate').click()
    }
    // Counts what the server has stored and not what the builder shows.
    const count = async () => (await storedCards(page, lesson)).length
    await duplicate()
    await expect.poll(count).toBe(2)
    // The request shares the page's cookies and ends its session, but the page isn't told and
    // finds out only when it saves.
    await page.request.post(`${school.url}/fundara/login/logout`)
    await duplicate()

    const dialog = page.getByRole('dialog', { name: 'Teacher sign-in' })
    // Closing the dialog must not be the end of it: an offer to sign in stays on the page.
    await dialog.getByRole('button', { name: 'Close' }).click()
    const offer = page.getByRole('alert').filter({ hasText: 'Your session has expired' })
    await takePicture(page, 'accounts/signed out')
    await offer.getByRole('button', { name: 'Sign in' }).click()
    await dialog.getByLabel('Password', { exact: true }).fill(PASSWORD)
    await dialog.getByRole('button', { name: 'Sign in', exact: true }).click()
    await untilSaved(page)
    // The third card was made while signed out, and nobody repeats the edit after the sign-in.
    await expect.poll(count).toBe(3)
    await expect.poll(() => offer.count()).toBe(0)
    // The steps to undo are those of the work, not of the sign-in.
    await page.getByRole('button', { name: 'Undo' }).click()
    await expect.poll(count).toBe(2)
  },
)
