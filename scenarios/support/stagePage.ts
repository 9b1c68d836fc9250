import type { Locator, Page } from 'playwright-core'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Component, NewComponent } from '#lesson/model/Component.ts'
import type { Card, NewCard } from '#lesson/model/Lesson.ts'
import { openCard, storeCard } from '#lesson/model/storedForm.ts'
import type { StorySchool } from './StorySchool.ts'

/** Asks the school as whoever is signed in on the page. */
export async function askSchool<Data>(page: Page, path: string, data: object): Promise<Data> {
  const answer = await page.request.post(new URL(`/fundara${path}`, page.url()).href, { data })
  if (!answer.ok()) throw new Error(`${path}: ${await answer.text()}`)
  return (await answer.json()).data
}

/** Stores a lesson with a card for each list of components, or with the given fields. The answer is its id. */
export async function storeLesson(page: Page, ...cards: (NewComponent[] | NewCard)[]): Promise<string> {
  const segment: NewCard = { id: generateHouseId(), type: 'SEGMENT', name: 'Start', ordinal: 0 }
  const teacherCards = cards.map(
    (card, index): NewCard => ({
      type: 'TEACHER',
      ordinal: index + 1,
      segment: { id: segment.id },
      styles: { width: 800, height: 600 },
      ...(Array.isArray(card) ? { components: card.map((component, ordinal) => ({ ordinal, ...component })) } : card),
    }),
  )
  const stored = [segment, ...teacherCards].map((card) => storeCard(openCard(card)))
  const lesson = { id: generateHouseId(), name: 'On stage', cards: stored }
  return (await askSchool<{ id: string }>(page, '/lesson/saveLesson', lesson)).id
}

export function openToColleagues(school: StorySchool, lessonId: string): void {
  school.db.run('UPDATE drive_entry SET open_collaboration = 1 WHERE object_id = ?', lessonId)
}

/** A lesson's cards as the school has them now, without the first segment. */
export async function storedCards(page: Page, id: string): Promise<Card[]> {
  const { cards } = await askSchool<{ cards: NewCard[] }>(page, '/lesson/findById', { id })
  return cards.slice(1).map(openCard)
}

export async function storedComponents(page: Page, lessonId: string, cardIndex = 0): Promise<Component[]> {
  return (await storedCards(page, lessonId))[cardIndex]!.components
}

/** A lesson's first card in the builder, or as the board shows it without a class. */
export const openStage = (page: Page, lessonId: string, manner: 'build' | 'present' = 'build'): Promise<void> =>
  openRoute(page, `${manner === 'build' ? 'planner' : 'presenter'}/${lessonId}`)

export async function openRoute(page: Page, route: string): Promise<void> {
  const { href } = new URL(`/orvanta/#!/${route}`, page.url())
  await page.goto('about:blank')
  await page.goto(href)
  await cardOn(page).waitFor()
}

/** The card on the stage, not its thumbnail. */
export const cardOn = (page: Page): Locator => page.locator('.ov-card-stage .ov-card-sheet')

export const componentOn = (page: Page, id: string): Locator =>
  cardOn(page).locator(`.ov-component[data-component-id="${id}"]`)

/** Where in the window a point of a card of 800 by 600 is. */
export async function onCard(page: Page, x: number, y: number): Promise<{ x: number; y: number }> {
  const box = (await cardOn(page).boundingBox())!
  return { x: box.x + (x * box.width) / 800, y: box.y + (y * box.height) / 600 }
}

export async function mouseDrag(page: Page, from: { x: number; y: number }, to: { x: number; y: number }) {
  await page.mouse.move(from.x, from.y)
  await page.mouse.down()
  await page.mouse.move(to.x, to.y, { steps: 6 })
  await page.mouse.up()
}
