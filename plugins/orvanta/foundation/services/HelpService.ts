/*
 * Asks the back-end for help entries and shares one promise per keyword, so that callers who come
 * while it is pending wait for the same answer. Apart from that, it keeps a running count and
 * tells its listeners of each change.
 */
import { Observable } from '../events/Observable.ts'
import { type HelpItem, HelpItemSchema } from '../records/SharedSchemas.ts'
import { RestClient } from '../rest/RestClient.ts'

/** Help entries by keyword, each keyword's asked for once, and a count of the help elements on the page. */
export class Help extends Observable {
  readonly EVENTS = { ELEMENTS_CHANGED: 'ELEMENTS_CHANGED' } as const
  private readonly answers = new Map<string, Promise<HelpItem[]>>()
  private elements = 0

  findByKeyword(keyword: string): Promise<HelpItem[]> {
    if (!keyword) return Promise.resolve([])
    const known = this.answers.get(keyword)
    if (known) return known
    const url = '/help/findByKeyword'
    const answer = RestClient.get<HelpItem[]>({ url, data: { keyword }, schema: [HelpItemSchema] })
    this.answers.set(keyword, answer)
    // A failed answer is forgotten, so that the next call asks again. Those who already hold the
    // promise still get the rejection.
    answer.catch(() => this.answers.delete(keyword))
    return answer
  }

  getInitialBuilderVideo(tag: string): Promise<HelpItem[]> {
    return RestClient.get({ url: '/help/findByTag', data: { tag } })
  }

  addElement(): void {
    this.countElements(1)
  }

  removeElement(): void {
    this.countElements(-1)
  }

  getElementCount(): number {
    return this.elements
  }

  private countElements(change: number): void {
    // Changed before the event, so that a listener who reads getElementCount finds the number it
    // was told.
    this.elements += change
    this.trigger(this.EVENTS.ELEMENTS_CHANGED, { count: this.elements })
  }
}

export const HelpService = new Help()
