/*
 * Checks how the class page behaves when the way through it isn't straight: the browser's Back and
 * Forward on a wide screen and on a phone, and a part of the page that fails to load. The steps
 * build up a browser history and then walk it, so their order decides which heading each step back
 * must show.
 */
import { atRest } from '../support/atRest.ts'
import { classPageOf } from '../support/classPage.ts'
import { expect, scenario } from '../support/harness.ts'

scenario(
  'Back leads a teacher one step back on the class page, and only then to the page before',
  async ({ visit }) => {
    const page = await visit({ as: 'teacher', route: 'drive' })
    const { open, heading, button } = classPageOf(page)
    await page.locator('.ov-drive-tree').first().waitFor()
    // Changing the hash keeps Drive as the entry before the class page, which the last step back
    // of this scenario returns to.
    await page.evaluate(() => (location.hash = '#!/class'))
    await heading('Overview').waitFor()
    await open('Maths 5B', 'Roster')
    await button('New class').click()
    await page.getByLabel('Class name').waitFor()
    // The form for a new class lies on top of the roster, so the first step back closes it, the
    // second leaves the roster for the class, and the third reaches the overview.
    for (const name of ['Roster', 'Maths 5B', 'Overview']) {
      await page.goBack()
      await heading(name).waitFor()
    }
    await page.goForward()
    await heading('Maths 5B').waitFor()
    await page.goBack()
    await heading('Overview').waitFor()

    // The class comes only after she has turned back.
    let turn = () => {}
    // The executor runs at once, so `turn` already holds the real `resolve` before any request can
    // wait on it.
    const hasTurned = new Promise<void>((resolve) => (turn = resolve))
    await page.route(/getClassDetails/, (route) => hasTurned.then(() => route.continue()))
    // Neither promise is awaited here; both have to be listening before `goForward` sends the
    // request.
    const [asked, answered] = [page.waitForRequest(/getClassDetails/), page.waitForResponse(/getClassDetails/)]
    await page.goForward()
    await asked
    await page.goBack()
    turn()
    await answered
    // The late answer gets time to take effect before the heading is checked. If it pulled her
    // into the class or added a history entry, the overview or the step back to Drive after it
    // would fail.
    await atRest(page)
    await heading('Overview').waitFor()
    await page.goBack()
    await page.locator('.ov-drive-tree').first().waitFor()
  },
)

scenario(
  "on a phone Back leads from a student's details to the roster, and from there to the classes",
  async ({ visit }) => {
    const page = await visit({ as: 'teacher', route: 'class', screen: 'phone' })
    const { open, heading, tree, detail, roster } = classPageOf(page)
    await heading('Overview').waitFor()
    await page.locator('.ov-module-layout__back').click()
    await open('Maths 5B', 'Roster')
    await page.getByRole('button', { name: 'Amara Novak' }).click()
    await detail.getByText('student1').waitFor()
    await page.goBack()
    await expect.poll(roster).toContain('Amara Novak')
    await page.goBack()
    await tree.waitFor()
    await page.goBack()
    await heading('Overview').waitFor()
  },
)

scenario(
  'a part of the class page that has not come is tried again when it is pressed again',
  async ({ visit, tolerate }) => {
    tolerate(/ERR_FAILED|Failed to fetch|ClassPage/)
    const page = await visit({ as: 'teacher', route: 'class' })
    const { open, heading, tree } = classPageOf(page)
    await open('Maths 5B', 'Roster')
    // The page has loaded anew for it just now, and doesn't again at once.
    await page.evaluate(() => sessionStorage.setItem('reloaded-at', String(Date.now())))
    await page.route('**/assets/ClassNotebooksView-*.js', (route) => route.abort())
    const notebooks = tree.getByRole('treeitem', { name: 'Notebooks' })
    await notebooks.click()
    await page.getByText('could not be loaded').waitFor()
    // The block is lifted before the second press, so that a fresh attempt can succeed; a page
    // that remembered the first failure would never show the heading.
    await page.unroute('**/assets/ClassNotebooksView-*.js')
    await notebooks.click()
    await heading('Notebooks').waitFor()
  },
)
