/** An iPhone shows a film in a screen of its own. */
type Player = HTMLMediaElement & { webkitExitFullscreen?(): void }

/** YouTube's player takes its orders by message. */
const PAUSE = JSON.stringify({ event: 'command', func: 'pauseVideo', args: [] })

/** Stops the films and sounds on the page, and ends the full screen of one. */
export function silence(): void {
  for (const player of document.querySelectorAll<Player>('audio, video')) {
    player.pause()
    player.webkitExitFullscreen?.()
  }
  for (const frame of document.querySelectorAll<HTMLIFrameElement>('.video-player iframe'))
    frame.contentWindow?.postMessage(PAUSE, '*')
  if (document.fullscreenElement) void document.exitFullscreen?.()
}
