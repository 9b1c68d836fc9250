/*
 * Follows a class from its making to its deletion, with the ways students get into it: by code, by
 * a pasted list, or by typing the code when they have no class yet. Groupings are made, saved,
 * copied and dragged by mouse and by finger. The scenarios lean on the order of their steps, as
 * later ones use the class, code or groups that earlier ones left behind. Names and counts on the
 * page are polled, since they change some time after the click.
 */
import { classPageOf } from '../support/classPage.ts'
import { expect, findBarriers, scenario, takePicture } from '../support/harness.ts'
import { enterCode } from '../support/learners.ts'
import { fingerDrag } from '../support/touch.ts'

scenario(
  'a teacher makes a class, a student enrols by its code, and a new code ends the old one',
  async ({ visit, school }) => {
    const page = await visit({ as: 'teacher', route: 'class' })
    const { button, heading, act, roster, node, answer } = classPageOf(page)
    // With the keyboard alone, one Tab from this button and Enter must open Maths 5B.
    await button('New class').focus()
    await page.keyboard.press('Tab')
    await page.keyboard.press('Enter')
    await heading('Maths 5B').waitFor()
    await button('New class').click()
    // A name of nothing but spaces has to be turned down like an empty one.
    await page.getByLabel('Class name').fill('  ')
    await button('Create with class code').click()
    await page.getByText('Please enter a class name.').waitFor()
    await page.getByLabel('Class name').fill('Art 6')
    await page.getByRole('combobox', { name: 'Subject' }).fill('visual')
    await page.getByRole('option', { name: 'Visual' }).click()
    await takePicture(page, 'classes/a new class')
    // A hurried double click must still make a single class; the query below expects exactly one
    // row.
    await button('Create with class code').dblclick()
    await heading('Roster').waitFor()
    const code = await page.locator('.ov-class-header .ov-class-code').innerText()
    // `bare` is 0 when the subject chosen above was stored with the class, and would be 1 had it
    // been lost. The code in the header must also be the one in the database.
    expect(school.db.all("SELECT code, subject_id IS NULL AS bare FROM class WHERE title = 'Art 6'")).toEqual([
      { code, bare: 0 },
    ])
    await takePicture(page, 'classes/an empty roster')
    expect(await findBarriers(page)).toEqual([])

    const phone = await visit({ as: 'student1', route: 'class', screen: 'phone' })
    const enrol = async (typed: string, feedback: string) => {
      await phone.getByLabel('Class code').fill(typed)
      await phone.keyboard.press('Enter')
      await phone.getByText(feedback).waitFor()
    }
    await phone.locator('.ov-module-layout__back').click()
    // The code is accepted in small letters too. Typed a second time, it must be answered as a
    // membership that already exists.
    await enrol(code.toLowerCase(), 'You are now in Art 6.')
    await enrol(code, 'You are already in Art 6.')
    await takePicture(phone, "classes/a student's classes")
    expect(await findBarriers(phone)).toEqual([])

    await page.getByRole('button', { name: 'Amara Novak' }).click()
    await button('Remove from class').click()
    await answer('Remove from class')
    await expect.poll(roster).toEqual([])
    // Being removed by the teacher doesn't bar a student: the same code lets her in again as long
    // as it is valid.
    await enrol(code, 'You are now in Art 6.')
    await expect.poll(roster).toEqual(['Amara Novak'])
    await act('Art 6', 'Edit class')
    await button('Get a new code').click()
    await answer('Get a new code')
    // The new code is told apart from other status texts by being exactly five word characters.
    // The old one fits that pattern as well, so the poll goes on until the text differs from it.
    await expect
      .poll(() =>
        page
          .getByRole('status')
          .filter({ hasText: /^\w{5}$/ })
          .innerText(),
      )
      .not.toBe(code)
    await page.getByLabel('Class name').fill('Art 6B')
    await takePicture(page, 'classes/editing a class')
    await button('Save').click()
    await heading('Roster').waitFor()
    await phone.reload()
    // The phone tries the code that worked twice before. It has been replaced, so it no longer
    // leads to any class.
    await enrol(code, 'No class has this code.')

    await act('Art 6B', 'Copy class')
    await page.getByText('Invite your students with the code').waitFor()
    await act('Art 6B Copy', 'Delete class')
    await answer('Delete class')
    await heading('Overview').waitFor()
    await expect.poll(() => node('Art 6B Copy').count()).toBe(0)
  },
)

scenario('a list that is known is asked about name by name, in sight on a laptop', async ({ visit, school }) => {
  const page = await visit({ as: 'teacher2', route: 'class', screen: 'laptop' })
  const { button, roster } = classPageOf(page)
  // Thirty different names, from Ana Ruiz10 to Ana Ruiz39.
  const list = Array.from({ length: 30 }, (_, index) => `Ana Ruiz${index + 10}`)
  const addClass = async (title: string) => {
    await button('New class').click()
    await page.getByLabel('Class name').fill(title)
    await button('Create with my list').click()
    await button('Add students').click()
    await button('Paste a list').click()
    await page.getByLabel('Names').fill(list.join('\n'))
    await button('Save').click()
    if (title === 'Band') await takePicture(page, 'classes/a pasted list')
    await button('Add to class').click()
  }
  await addClass('Band')
  await expect.poll(roster).toHaveLength(30)
  // The same thirty names go into a second class. By now they have accounts, so the page has to
  // ask whether these are the same students.
  await addClass('Chess')
  const question = page.getByRole('alertdialog', { name: 'The same students?' })
  await question.waitFor()
  await takePicture(page, 'classes/known students')
  expect(await findBarriers(page)).toEqual([])
  // Both the top and the bottom of the dialog must lie within the 800 pixels of height allowed
  // here, even with thirty names in between.
  for (const shown of [question.getByRole('heading'), question.getByRole('button', { name: 'Add to class' })]) {
    const { y, height } = (await shown.boundingBox())!
    expect([y >= 0, y + height <= 800]).toEqual([true, true])
  }
  await question.getByRole('button', { name: 'Ana Ruiz11' }).click()
  await page.getByRole('option', { name: 'New student' }).click()
  await question.getByRole('button', { name: 'Add to class' }).click()
  await expect.poll(roster).toHaveLength(30)
  const made = "SELECT count(*) AS count FROM account WHERE login LIKE 'ana.ruiz%'"
  // The first class made 30 accounts. In the second, 29 names kept theirs and only Ana Ruiz11 was
  // declared new, which makes 31; without the question being heeded it would be 30 or 60.
  expect(school.db.all(made)).toEqual([{ count: 31 }])
})

scenario('a teacher pastes her students, groups them, and is asked before the groups are lost', async ({ visit }) => {
  const page = await visit({ as: 'teacher2', route: 'class' })
  const { button, heading, act, roster, node, answer, panel, choose } = classPageOf(page)
  await button('New class').click()
  await page.getByLabel('Class name').fill('Choir')
  await button('Create with my list').click()
  await button('Add students').click()
  await button('Paste a list').click()
  // The blank line is skipped, "Li, Wei" is read with the last name first, and "Cher" has one name
  // only. She is the third student, so her missing last name is what stops the save from going
  // through.
  await page.getByLabel('Names').fill('Ana Maria Ruiz\n\nLi, Wei\nCher\n')
  await button('Save').click()
  await page.getByText('Please enter both names.').waitFor()
  await takePicture(page, 'classes/adding students')
  await panel.getByRole('group', { name: 'Student 3' }).getByLabel('Last name').fill('Moon')
  await button('Add to class').click()
  // The roster is sorted by last name, Li, Moon, Ruiz, and not in the order of the pasted list.
  await expect.poll(roster).toEqual(['Wei Li', 'Cher Moon', 'Ana Maria Ruiz'])
  await page.getByRole('button', { name: 'Cher Moon' }).click()
  await button('Password').click()
  // Five characters, below the lower limit of eight.
  await page.getByLabel('New password', { exact: true }).fill('short')
  await page.getByLabel('New password again').fill('short')
  await page.keyboard.press('Enter')
  await page.getByText('Please use 8 to 16 characters').waitFor()
  await button('Cancel').click()
  // The rejected password is still in the fields, so Cancel asks before it drops them.
  await answer('Leave')
  await button('Remove from class').click()
  await answer('Remove from class')
  await expect.poll(roster).toEqual(['Wei Li', 'Ana Maria Ruiz'])

  await act('Choir', 'Add grouping')
  // `keyboard.type` writes into whatever has the focus, so each new field must have received it
  // before typing starts.
  await page.locator('input:focus').waitFor()
  await page.keyboard.type('Voices')
  const group = (name: string) => page.getByRole('region', { name })
  for (const name of ['Low', 'High']) {
    await button('Add group').click()
    await page.locator('.group-name-textbox:focus').waitFor()
    await page.keyboard.type(name)
  }
  expect(await button('Add group').isDisabled()).toBe(true)
  await page.getByText('Wei Li').dragTo(group('Low'))
  // Once Wei Li is placed, the one student left over is selected without a click, and the button
  // on High can take her as she is.
  await expect.poll(() => page.getByRole('checkbox', { name: 'Ana Maria Ruiz' }).isChecked()).toBe(true)
  await button('Add the selected students to High').press('Enter')
  await page.getByText('Every student is in a group.').waitFor()
  await takePicture(page, 'classes/a grouping')
  expect(await findBarriers(page)).toEqual([])

  await node('Overview').click()
  await answer('Keep editing')
  // Leaving by the address must raise the same question as a click inside the page.
  await page.evaluate(() => location.assign('#!/drive'))
  // A second click at the same place would count as the first one's double.
  await button('Keep editing').press('Enter')
  await button('Save').click()
  await heading('Voices').waitFor()
  // Reloading drops what the page holds in memory, so Wei Li in Low can only come from what was
  // saved.
  await page.reload()
  await group('Low').getByText('Wei Li').waitFor()

  await choose('Duplicate')
  await heading('Voices (copy)').waitFor()
  await group('High').getByText('Ana Maria Ruiz').waitFor()
  await choose('Delete')
  await answer('Delete')
  // Deleting the copy leads back to the roster and must leave the first grouping in place, which
  // the next step opens.
  await heading('Roster').waitFor()
  await node('Voices').click()
  await button('Take Wei Li out of the group').click()
  await page.evaluate(() => location.assign('#!/drive'))
  // Discarding both drops the change and lets the interrupted way to Drive go on.
  await answer('Discard')
  await page.locator('.ov-drive-page').waitFor()
})

scenario('a finger moves a student from one group to another', async ({ visit }) => {
  const page = await visit({ as: 'teacher', route: 'class', touch: true, screen: 'board' })
  const { open, node } = classPageOf(page)
  await open('Maths 5B', 'Roster')
  await node('Tables').click()
  const green = page.getByRole('region', { name: 'Green table' })
  const grip = page.getByRole('listitem').filter({ hasText: 'Amara Novak' }).locator('.ov-grip')
  // The drag begins at the grip in the student's row, with a finger instead of the mouse used for
  // the other grouping.
  await fingerDrag(page, grip, green)
  await green.getByText('Amara Novak').waitFor()
  await page.setViewportSize({ width: 390, height: 844 })
  await takePicture(page, 'classes/a grouping on a phone')
})

scenario('a student without a class is asked for its code on a phone, and comes into it', async ({ visit, school }) => {
  // Takes the student out of any class before the page is opened; otherwise the prompt for a code
  // wouldn't be what greets him.
  school.db.run("DELETE FROM class_student WHERE account_id = (SELECT id FROM account WHERE login = 'student3')")
  const phone = await visit({ as: 'student3', route: 'class', screen: 'phone' })
  await phone.getByText('You are in no class yet').waitFor()
  await takePicture(phone, 'classes/a student without a class')
  await classPageOf(phone).button('Enroll').click()
  await phone.getByLabel('Class code').fill('MATH5')
  await phone.keyboard.press('Enter')
  await classPageOf(phone).heading('Maths 5B').waitFor()

  await enterCode(phone, school.url, 'SCNC5')
  await phone.getByText('You are now in Science 5.').waitFor()
  // The same code means something else the second time: the student is already in the class, so it
  // is looked up as a running session, and there is none.
  await enterCode(phone, school.url, 'SCNC5')
  await phone.getByText('No class is running with this code.').waitFor()
})
