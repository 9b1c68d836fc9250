import { setTimeout as pause } from 'node:timers/promises'
import type { Messages } from '#common/shell/messages.ts'
import { STRIP_WIDTH } from '#common/shell/stripSizes.ts'
import type { HostPage } from '#host/main/types.ts'
import type { Scene } from './StripPlace.ts'

export interface PageLook extends Omit<Scene, 'front' | 'wheel'> {
  hasScrolled?: boolean
}

const PAUSE = 1000

/**
 * What a teacher reads first and presses on the page, as far as it is seen. Told as soon as there are other buttons than
 * the known ones, as when a menu opens or a dialog closes, and after a second at the latest.
 */
export async function lookAtPage(page: HostPage<Messages>, known: number): Promise<PageLook> {
  // One that hangs has no buttons.
  const late = pause<PageLook>(2 * PAUSE, { buttons: [] }, { ref: false })
  return Promise.race([page.evaluate<PageLook>(`(${lookScript})(${known})`), late])
}

/** A button that is off counts, too: it may be on at the next press. Of a wide row only its words, pictures and buttons do. */
const lookScript = `(known) => {
  const BUTTONS = 'a[href], button, input, label, select, textarea, summary, h1, [role=button], [role=menuitem], [role=option], [role=tab], [role=treeitem], [contenteditable=true], .ov-item-details'
  const boxOf = (element) => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return { x, y, width, height }
  }
  const wordsOf = (element) => {
    const words = document.createRange()
    words.selectNodeContents(element)
    return boxOf(words)
  }
  const isSeen = (element, { x, y, width, height }) => {
    if (!width || !height || y > innerHeight || y + height < 0) return false
    const seen = document.elementFromPoint(x + width / 2, y + height / 2)
    return seen !== null && (element.contains(seen) || seen.contains(element))
  }
  const isWide = ({ width, height }) => width > ${2 * STRIP_WIDTH} && height > 60
  const partsOf = (row) => Array.from(row.querySelectorAll('*')).flatMap((part) => {
    if (part.firstElementChild) return []
    const place = part.textContent.trim() ? wordsOf(part) : boxOf(part)
    return place.width && place.height && !isWide(place) ? [place] : []
  })
  const look = () => {
    const all = Array.from(document.querySelectorAll(BUTTONS), (element) => ({
      element,
      place: element.matches('h1') ? wordsOf(element) : boxOf(element),
    })).filter(({ element, place }) => isSeen(element, place))
    const isRow = ({ element, place }) => isWide(place) && element.matches('button, [role=option], [role=treeitem]')
    const rows = all.filter(isRow)
    const layers = Array.from(document.querySelectorAll('body > div[inert], dialog:modal, [role=menu]'))
    const card = document.querySelector('.ov-card-stage .ov-card-sheet')
    return {
      address: location.href,
      isCovered: layers.some((layer) => layer.checkVisibility({ visibilityProperty: true })),
      buttons: all.flatMap((one) => (isRow(one) ? partsOf(one.element) : [one.place])),
      rows: rows.map(({ place }) => place),
      card: card ? boxOf(card) : undefined,
    }
  }
  return new Promise((resolve) => {
    let next
    let hasScrolled = false
    const noticeScroll = () => (hasScrolled = true)
    addEventListener('scroll', noticeScroll, true)
    const tell = (page) => {
      removeEventListener('scroll', noticeScroll, true)
      changes.disconnect()
      clearTimeout(next)
      clearTimeout(end)
      resolve({ ...page, hasScrolled })
    }
    const lookSoon = () => {
      next ??= setTimeout(() => {
        next = undefined
        const page = look()
        if (page.buttons.length !== known) tell(page)
      }, 150)
    }
    const changes = new MutationObserver(lookSoon)
    changes.observe(document.body, { childList: true, subtree: true })
    const end = setTimeout(() => tell(look()), ${PAUSE})
    // It may have changed since it was asked last.
    lookSoon()
  })
}`
