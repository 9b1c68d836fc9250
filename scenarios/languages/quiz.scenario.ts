/*
 * Follows one assessment across three languages. A teacher writes and starts it in German, two
 * students answer on phones in Arabic and Thai, and the results page must still tell right from
 * wrong. Interface labels go through the wording function of whoever is looking, while the
 * teacher's own question texts stay as they were typed.
 */
import { openQuestion } from '../support/assessmentPage.ts'
import { cellOf } from '../support/delivery.ts'
import { expect, scenario, takePicture } from '../support/harness.ts'
import { wordsIn } from '../support/wordsIn.ts'

scenario(
  'a German teacher’s assessment is answered in Arabic and in Thai, and counted as in English',
  async ({ visit, school }) => {
    const [de, ar, th] = [await wordsIn('de'), await wordsIn('ar'), await wordsIn('th')]
    const address = (language: string, route: string) => `${school.url}/orvanta/?lang=${language}#!/${route}`
    const teacher = await visit({ as: 'teacher', address: address('de', 'assessment-builder/directory') })
    const press = (name: string) => teacher.getByRole('button', { name, exact: true }).first().click()
    // Fills in the question that is open at the moment: the type first, then the instructions. A
    // further question must be added before the next call, or the same one would be overwritten.
    const write = async (type: string, text: string) => {
      await openQuestion(teacher)
        .getByRole('button', { name: de('Question type') })
        .click()
      await teacher.getByRole('option', { name: de(type) }).click()
      await openQuestion(teacher)
        .getByRole('textbox', { name: de('Question Instructions') })
        .fill(text)
    }
    await write('True or False', 'Eis schwimmt.')
    await openQuestion(teacher)
      .getByRole('button', { name: de('True'), exact: true })
      .click()
    await press(de('Question'))
    await write('Likert Scale', 'Ich rechne gern.')
    await takePicture(teacher, 'languages/de new assessment')
    await press(de('Save'))
    // Saving replaces the word directory in the address with an id of 32 characters. Waiting for
    // that length keeps the next line from reading the old address.
    await expect.poll(() => teacher.url()).toMatch(/assessment-builder\/\w{32}/)
    const id = /assessment-builder\/(\w+)/.exec(teacher.url())![1]!
    const named = () => school.db.one<{ name: string }>('SELECT name FROM drive_entry WHERE object_id = ?', id)?.name
    // The name was never typed, so the stored one shows that the default is saved in the teacher's
    // language.
    await expect.poll(named).toBe(de('Untitled Assessment'))

    const { classId } = school.db.one<{ classId: string }>("SELECT id AS classId FROM class WHERE code = 'MATH5'")!
    await teacher.goto(address('de', `assessment-presenter/${id}/section/${classId}`))
    await press(de('Start Assessment'))
    // The Pause button shows that the assessment is running before any student joins.
    await teacher.getByRole('button', { name: de('Pause') }).waitFor()

    // The first student picks the answer marked as correct and the second the other one. They take
    // turns: the second phone opens only after the first has submitted both answers.
    for (const [login, language, words, answer, size] of [
      ['student1', 'ar', ar, 'True', 'phone'],
      ['student2', 'th', th, 'False', 'phone'],
    ] as const) {
      const phone = await visit({ as: login, screen: size, address: address(language, 'roster') })
      await phone.locator('.ov-learner-join__code').fill('MATH5')
      await phone.keyboard.press('Enter')
      await phone.getByText('Eis schwimmt.').waitFor()
      await takePicture(phone, `languages/${language} answering`)
      await phone.getByRole('radio', { name: words(answer), exact: true }).click()
      await phone.getByRole('button', { name: words('Submit'), exact: true }).click()
      await phone.getByText('Ich rechne gern.').waitFor()
      await takePicture(phone, `languages/${language} answering a scale`)
      // The scale's labels belong to the question and stay German, although the buttons around
      // them follow the student's language.
      await phone.getByRole('radio', { name: de('Agree'), exact: true }).click()
      await phone.getByRole('button', { name: words('Submit'), exact: true }).click()
    }
    await press(de('Show results'))
    await press(de('Show names'))
    const question = (number: number) => de('Question {0}', number)
    // Names the cell by student, question and verdict, so an answer given in Arabic has to be
    // matched to the German key.
    await cellOf(teacher, `Amara Novak, ${question(1)}: ${de('Correct')}`).waitFor()
    await cellOf(teacher, `Ben Castillo, ${question(1)}: ${de('Incorrect')}`).waitFor()
    await takePicture(teacher, 'languages/de results')
  },
)
