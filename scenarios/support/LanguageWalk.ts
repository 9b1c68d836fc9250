import type { ElementHandle, Page } from 'playwright-core'
import { expect } from 'vitest'
import { addJapaneseFont } from './addJapaneseFont.ts'
import { atRest } from './atRest.ts'
import { leftInEnglish } from './leftInEnglish.ts'
import { wantsPictures } from './pictures.ts'
import { readTexts } from './readTexts.ts'
import type { StorySchool } from './StorySchool.ts'
import { readWording } from './wordsIn.ts'

const CONTROLS = 'button, a, summary, [role=menuitem], [role=tab], [role=treeitem], [role=option], [role=radio]'
const LEFT_UNFILLED = /\{\d\}|\bundefined\b|\[object |^[a-z]+(\.[a-zA-Z]+){2,}$/

/** Walks through the same views in English and then in other languages, and tells what is wrong there. */
export class LanguageWalk {
  private readonly school: StorySchool
  private readonly keepPicture: (page: Page, name: string) => Promise<void>
  private readonly english = new Map<string, Set<string>>()
  private language = ''
  private texts: Record<string, string> = {}

  constructor(school: StorySchool, keepPicture: LanguageWalk['keepPicture']) {
    this.school = school
    this.keepPicture = keepPicture
  }

  /** A page has been loaded in a language; English comes first. */
  async begin(page: Page, language: string): Promise<void> {
    this.language = language
    this.texts = language.startsWith('en') ? {} : await readWording(language)
    if (language === 'ja') await addJapaneseFont(page)
  }

  async look(page: Page, view: string): Promise<void> {
    await page.locator('.ov-loading').filter({ visible: true }).first().waitFor({ state: 'hidden' })
    const shown = await readTexts(page)
    if (!this.english.has(view)) {
      this.english.set(view, new Set(shown.map(({ text }) => text)))
      return
    }
    await atRest(page)
    // What reads the same in English is the school's own, and a long name may be cut short, also at the end of a hint.
    const isSame = ({ text }: { text: string }) => this.english.get(view)!.has(text)
    const hint = (this.texts['Search in {0}'] ?? '').split('{0}')
    const isName = ({ text }: { text: string }) => text.startsWith(hint[0]!) && text.endsWith(hint[1]!)
    const same = new Set(this.language === 'ja' ? shown.filter(isSame).map(({ text }) => text) : [])
    const faults = {
      unfilled: shown.filter(({ text }) => LEFT_UNFILLED.test(text)),
      cut: shown.filter((one) => one.isCut && !isSame(one) && !isName(one)),
      covered: shown.filter(({ isCovered }) => isCovered),
      'left in English': leftInEnglish(this.school, same).map((text) => ({ text })),
    }
    const found = Object.entries(faults).flatMap(([fault, texts]) => texts.map(({ text }) => `${fault}: ${text}`))
    if (await page.evaluate(() => document.documentElement.scrollWidth > innerWidth)) found.push('scrolls sideways')
    if (wantsPictures || found.length) await this.keepPicture(page, `languages/${this.language} ${view}`)
    expect.soft(found, `${this.language} ${view}`).toEqual([])
  }

  /** Presses these controls in turn, and waits for what the last one shows: its code may have to come first. */
  async open(page: Page, ...controls: string[]): Promise<void> {
    for (const control of controls.slice(0, -1)) await this.press(page, control)
    const before = await page.evaluate(() => document.body.textContent)
    await this.press(page, controls.at(-1)!)
    await page.waitForFunction((text) => document.body.textContent !== text, before)
  }

  /** Presses the control whose name is or begins so, in the words of the page's language. A class may stand for it. */
  async press(page: Page, name: string): Promise<void> {
    if (name.startsWith('.')) return page.locator(name).first().click()
    const names = [this.texts[name] ?? name, name]
    const found = await page
      .waitForFunction(findControl, { selector: CONTROLS, names }, { timeout: 15_000 })
      .catch(async (cause) => {
        const all = await page.locator(CONTROLS).filter({ visible: true }).allTextContents()
        throw new Error(`The page shows no "${names[0]}", but: ${all.join(' | ')}`, { cause })
      })
    await (found as ElementHandle<HTMLElement>).click()
  }
}

/** Runs in the page, and gives nothing before the control is there. */
function findControl({ selector, names }: { selector: string; names: string[] }): HTMLElement | undefined {
  const all = [...document.querySelectorAll<HTMLElement>(selector)].filter((one) => one.checkVisibility())
  const find = (fits: (text: string) => boolean) =>
    all.find((one) => [one.ariaLabel ?? '', one.textContent.trim(), one.title].some(fits))
  return find((text) => names.includes(text)) ?? find((text) => names.some((name) => text.startsWith(name)))
}
