import { observable, runInAction } from 'mobx'
import { generateHouseId } from '../users/houseIds.ts'
import { afterPaint } from './afterPaint.ts'
import { ErrorLog } from './ErrorLog.ts'
import { StorageHelper as storage } from './StorageHelper.ts'

const KEY = 'on-show/'
/** Where a tab keeps its name, also when its page has been stopped. */
const TAB = 'tab'
/** Milliseconds between two looks at what is being drawn. */
const PAUSE = 250
/** Milliseconds after which a page that answers needn't wait for pictures any more. */
const PATIENCE = 10_000
/** Milliseconds within which an impatient person closes a page that is only busy, and opens it anew. */
const IMPATIENCE = 15_000

interface Note {
  tab: string
  begun: number
  /** How many pages before this one have stood still there. */
  ends: number
}

interface Work {
  note: Note
  /** Whether all is there that is to be drawn. */
  isComplete: () => boolean
  begun: number
  wasWaiting?: boolean
}

/**
 * Notes on the device what a page begins to draw, until it has drawn that and answers again. One that stands still until it is
 * stopped can't take its notes back, and so warns the next one.
 */
export class ShownWork {
  private readonly drawing = new Map<string, Work>()
  /** What is to be drawn all the same. */
  private readonly wanted = observable.set<string>()
  private readonly tab = nameOfTab()
  private readonly opened: number

  constructor(opened = whenOpened()) {
    this.opened = opened
    // A page that nobody sees draws nothing, and may be thrown away at any time.
    document.addEventListener('visibilitychange', () => {
      for (const id of this.drawing.keys()) this.note(id)
    })
    window.addEventListener('pagehide', () => {
      for (const id of this.drawing.keys()) storage.removeValue(KEY + id)
    })
  }

  /**
   * A page that is loaded again after it was stopped tells that for certain. One that was closed or left may only have been
   * busy, as slow devices are while they open a long lesson: it takes two of them, and the first not followed at once. What was
   * begun since this page is open is being drawn by it, by its frame for printing or by a window beside it.
   */
  hasStopped(id: string): boolean {
    const note = storage.getValue<Note>(KEY + id)
    return note !== undefined && note.begun < this.opened && (note.tab === this.tab || note.ends > 0)
  }

  isWanted(id: string): boolean {
    return this.wanted.has(id)
  }

  /** Whether nothing of it is to be loaded until somebody asks for it. */
  isHeldBack(id: string): boolean {
    return this.hasStopped(id) && !this.isWanted(id)
  }

  want(id: string): void {
    runInAction(() => this.wanted.add(id))
  }

  /** Comes before the first step of drawing, as each may be the one that never ends. */
  begin(id: string, isComplete: () => boolean): void {
    const isIdle = this.drawing.size === 0
    const last = storage.getValue<Note>(KEY + id)
    const ends = last ? last.ends + Number(this.opened - last.begun > IMPATIENCE) : 0
    const note = this.drawing.get(id)?.note ?? { tab: this.tab, begun: Date.now(), ends }
    this.drawing.set(id, { note, isComplete, begun: performance.now() })
    this.note(id)
    if (isIdle) void this.watch()
  }

  private async watch(): Promise<void> {
    while (this.drawing.size > 0) {
      await afterPaint()
      for (const [id, work] of this.drawing) {
        const isComplete = work.isComplete() || performance.now() - work.begun > PATIENCE
        // What has come since the last look may not be drawn yet.
        if (isComplete && !work.wasWaiting) this.end(id)
        else work.wasWaiting = !isComplete
      }
      if (this.drawing.size > 0) await new Promise((resolve) => setTimeout(resolve, PAUSE))
    }
  }

  private end(id: string): void {
    this.drawing.delete(id)
    storage.removeValue(KEY + id)
  }

  private note(id: string): void {
    if (document.hidden) storage.removeValue(KEY + id)
    else storage.rememberValue(KEY + id, this.drawing.get(id)!.note)
  }
}

/** When the page was loaded, for a frame in it the page around. */
function whenOpened(): number {
  return (window.frameElement?.ownerDocument.defaultView ?? window).performance.timeOrigin
}

/**
 * Only a page that is loaded again follows for certain on one that was stopped. Whoever left for another address may not have
 * waited for a busy one, and a browser ends that without a word. A frame belongs to the page around.
 */
function nameOfTab(): string {
  const openings = performance.getEntriesByType('navigation')
  const isAnew = !window.frameElement && openings.some((entry) => 'type' in entry && entry.type !== 'reload')
  const known = isAnew ? null : sessionStorage.getItem(TAB)
  if (known) return known
  const name = generateHouseId()
  try {
    sessionStorage.setItem(TAB, name)
  } catch (error) {
    ErrorLog.warn('ShownWork -> nameOfTab', error)
  }
  return name
}

let ofPage: ShownWork | undefined

/** That of this page. There is none where the shell or the school's server loads what they share with pages. */
export const shownWork = (): ShownWork => (ofPage ??= new ShownWork())
