import type { Page } from 'playwright-core'
import type { StorySchool } from './StorySchool.ts'
import { openRoute } from './stagePage.ts'

/** Presents a lesson to the demo's class MATH5, in a new session. */
export async function presentToClass(board: Page, school: StorySchool, lessonId: string): Promise<void> {
  school.db.run('DELETE FROM class_session')
  const { id } = school.db.one<{ id: string }>("SELECT id FROM class WHERE code = 'MATH5'")!
  await openRoute(board, `presenter/${lessonId}/section/${id}`)
  await board.locator('.session-code').waitFor()
}

/** Sends the card on the board to all. */
export async function sendCard(board: Page): Promise<void> {
  await board.getByRole('complementary', { name: 'Class session' }).getByRole('button', { name: 'Send' }).click()
  await board.getByRole('region', { name: 'Send the card' }).getByRole('button', { name: 'Send' }).click()
}
