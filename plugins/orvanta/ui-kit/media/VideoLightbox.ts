/*
 * Plays the video of a marked link in a native modal dialog, one at a time. VideoLightbox.refresh
 * gives the links their click listeners and may open some at once; show builds the dialog around
 * an iframe for a known video service or a plain video element for any other address. The module
 * keeps the dialog that stands now in open, and the dialog's close event is where its cover, its
 * subtitles and the element itself are cleared away, however it was closed.
 */
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { findVideo } from './findVideo.ts'
import { FRAME_RIGHTS } from './frameRights.ts'
import { createTrack, findSubtitles, showOverFrame } from './subtitles.ts'

/** Links that open their video over the page carry this mark. */
const MARKED = 'a[data-rel~="lightbox"]'

/**
 * Keeps a repeated refresh from adding a second listener to a link. Being weak, it doesn't hold
 * links that have left the page.
 */
const bound = new WeakSet<Element>()
let open: { dialog: HTMLDialogElement; end?: () => void } | undefined

/** Opens the video links of the older pages over the page, with subtitles in the interface language. */
export const VideoLightbox = {
  /** Binds the links that have come since the last time and opens those that play by themselves. */
  refresh(): void {
    for (const link of document.querySelectorAll<HTMLAnchorElement>(MARKED)) {
      if (bound.has(link)) continue
      bound.add(link)
      link.addEventListener('click', (event) => {
        event.preventDefault()
        show(link)
      })
      // The mark counts by its presence, whatever its value. If several links carry it, each show
      // closes the dialog before it and the last one stays.
      if ('autoPlay' in link.dataset) show(link)
    }
  },

  dismiss(): void {
    open?.dialog.close()
  },
}

function show(link: HTMLAnchorElement): void {
  VideoLightbox.dismiss()
  const dialog = document.createElement('dialog')
  dialog.className = 'ov-video-lightbox'
  dialog.setAttribute('aria-label', link.title || link.textContent?.trim() || link.href)
  const { player, end } = createPlayer(link)
  dialog.append(createCloseButton(), player)
  const content = { dialog, end }
  // A click on the backdrop has the dialog itself as its target, one on the player or the button
  // doesn't.
  dialog.addEventListener('click', ({ target }) => target === dialog && dialog.close())
  const uncover = AppRouter.addCover(() => dialog.close())
  dialog.addEventListener('close', () => {
    uncover()
    content.end?.()
    dialog.remove()
    // The close event comes after close() has returned. When one video replaces another, open
    // already holds the new dialog by then and must not be emptied.
    if (open === content) open = undefined
  })
  // showModal throws for a dialog that isn't in the document.
  document.body.append(dialog)
  dialog.showModal()
  open = content
}

function createPlayer(link: HTMLAnchorElement): { player: HTMLElement; end?: () => void } {
  const player = document.createElement('div')
  player.className = 'video-player'
  const video = findVideo(link.href)
  const subtitles = findSubtitles(link.dataset.videoSubtitle, Environment.language(), location.origin)
  if (!video) {
    const film = Object.assign(document.createElement('video'), { src: link.href, controls: true, autoplay: true })
    if (subtitles) film.append(createTrack(subtitles))
    player.append(film)
    return { player }
  }
  const frame = document.createElement('iframe')
  frame.title = link.title || link.href
  // Set before the address, as a sandbox takes effect only with the next load.
  for (const [name, value] of Object.entries(FRAME_RIGHTS)) frame.setAttribute(name, value)
  frame.src = video.player
  player.append(frame)
  const isPlain = video.service === 'youku' || isYouku(link) || DesktopBridge.isDesktopApp()
  // showOverFrame reads the origin from frame.src and puts its line after the frame, so both the
  // address and the parent must be there. It also has to hear the frame's load, which can't start
  // before show puts the dialog on the page.
  return { player, end: subtitles && !isPlain ? showOverFrame(frame, subtitles) : undefined }
}

const isYouku = (link: HTMLElement) => 'videoYouku' in link.dataset || AppConfig.getVideoProvider() === 'YouKu'

function createCloseButton(): HTMLButtonElement {
  const button = document.createElement('button')
  button.type = 'button'
  button.className = 'button mod-icon mod-round button-secondary p-icon-times'
  button.ariaLabel = lang.elementModal.closeLabel
  // Can be handed over bare, as dismiss doesn't use this.
  button.addEventListener('click', VideoLightbox.dismiss)
  return button
}
