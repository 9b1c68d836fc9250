import type { Page } from 'playwright-core'
import { builderRouteOf } from '#drive/builderRoutes.ts'
import { keepPicture, SCREENS as SIZES, scenario, type Visit } from './harness.ts'
import { LanguageWalk } from './LanguageWalk.ts'
import type { StorySchool } from './StorySchool.ts'

/** Long words, from right to left, high letters, and no spaces. */
const LANGUAGES = ['de', 'fi', 'ar', 'th', 'ja']

export interface Story {
  school: StorySchool
  visit: (visit?: Visit) => Promise<Page>
}

export interface Screen extends Pick<Visit, 'as'> {
  name: string
  sizes?: (keyof typeof SIZES)[]
  /** A route, or what gives one. */
  route: string | ((story: Story) => string | Promise<string>)
  /** What tells in any language that the screen stands. */
  mark: string
  /** What is pressed in turn, by its English name, to see a dialog or panel. They are looked at one after the other. */
  views?: Record<string, string[]>
}

/** Plays a story for each of these screens. */
export function walkThrough(screens: Screen[]): void {
  scenario.for(screens)('$name has room for its texts in other languages', async (screen, { visit, school }) => {
    const { as, mark, views = {}, sizes = ['laptop'] } = screen
    const route = typeof screen.route === 'string' ? screen.route : await screen.route({ school, visit })
    const page = await visit({ as, address: 'about:blank' })
    const walk = new LanguageWalk(school, keepPicture)
    const look = async (view: string) => {
      for (const size of sizes) {
        await page.setViewportSize(SIZES[size])
        await walk.look(page, sizes.length > 1 ? `${view} ${size}` : view)
      }
      await page.setViewportSize(SIZES[sizes[0]!])
    }
    for (const language of ['en-US', ...LANGUAGES]) {
      await page.goto('about:blank')
      await page.goto(`${school.url}/orvanta/?lang=${language}#!/${route}`)
      await walk.begin(page, language)
      await page.locator(mark).filter({ visible: true }).first().waitFor()
      await look(screen.name)
      for (const [view, controls] of Object.entries(views)) {
        await walk.open(page, ...controls)
        await look(`${screen.name} ${view}`)
        await page.keyboard.press('Escape')
      }
    }
  })
}

export const entry = ({ db }: StorySchool, name: string) =>
  db.one<{ id: string; objectId: string; objectType: string }>(
    "SELECT id, object_id AS objectId, object_type AS objectType FROM drive_entry WHERE place = 'user_drive' AND name = ?",
    name,
  )!
export const builderOf =
  (name: string) =>
  ({ school }: Story) =>
    builderRouteOf(entry(school, name))!.slice(1)
export const first =
  (sql: string) =>
  ({ school }: Story) =>
    school.db.one<{ route: string }>(sql)!.route
export const MATHS = first("SELECT 'class/tree-s=' || id AS route FROM class WHERE code = 'MATH5'")
