import { boardStory } from '../support/boardStory.ts'
import { expect, findBarriers, takePicture } from '../support/harness.ts'
import { joinClass } from '../support/learners.ts'

boardStory(
  'a teacher connects a class from the header, names a handset and presents a recent lesson',
  async ({ school, visit, relay }) => {
    relay.handsets = [42, 43]
    const page = await visit({ as: 'teacher', route: '' })
    const dialog = page.getByRole('dialog')
    await page.getByRole('button', { name: 'Connected class' }).click()
    await dialog.getByText('No students yet').waitFor()
    await dialog.getByRole('button', { name: 'Change class' }).click()
    await dialog.getByText('Maths 5B').waitFor()
    await takePicture(page, 'live class/changing the class')
    await dialog.getByText('Maths 5B').click()
    await page.getByRole('button', { name: 'Connected class: Maths 5B', includeHidden: true }).waitFor()
    await dialog.getByRole('button', { name: 'Back to connected class' }).click()
    await dialog.getByText('Class code: MATH5').waitFor()

    const phone = await visit({ screen: 'phone', address: `${school.remoteUrl}/student` })
    await joinClass(phone, school.remoteUrl, 'MATH5', 'Dana Haddad')
    await dialog.getByRole('button', { name: 'Dana Haddad', exact: true }).waitFor()

    await expect.poll(() => relay.visitors.length).toBeGreaterThan(0)
    await dialog.getByText('Connect handsets').click()
    await dialog.getByRole('button', { name: 'Start naming' }).click()
    await dialog.getByRole('button', { name: 'Stop naming' }).waitFor()
    relay.send(42, 'questionResponse', 'Ada')
    await dialog.getByRole('button', { name: 'Ada', exact: true }).waitFor()
    await dialog.getByRole('button', { name: 'Stop naming' }).click()
    await dialog.getByText('Fractions').waitFor()
    expect(await findBarriers(page)).toEqual([])
    await takePicture(page, 'live class/the connected class')
    await page.setViewportSize({ width: 390, height: 844 })
    await takePicture(page, 'live class/the connected class on a phone')
    await page.setViewportSize({ width: 1280, height: 800 })

    await dialog.getByText('Fractions').click()
    await page.locator('.ov-lesson-connection-panel').getByText('MATH5').waitFor()
    expect(await phone.getByText('You’re in').isVisible()).toBe(true)
  },
)
