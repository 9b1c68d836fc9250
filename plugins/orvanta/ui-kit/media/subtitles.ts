/** The address of a subtitle file in the interface language, and what that language is called. */
export function findSubtitles(name: string | undefined, language: string, origin: string) {
  const srclang = language.split('-', 1)[0]!
  const label = srclang && new Intl.DisplayNames(language, { type: 'language', fallback: 'none' }).of(srclang)
  if (!name || !label) return undefined
  const folder = srclang === 'zh' ? 'zh-CN' : srclang
  return { srclang, label, src: `${origin}/media/vtt/${folder}/${name.toLowerCase()}.vtt` }
}

type Subtitles = NonNullable<ReturnType<typeof findSubtitles>>

export function createTrack({ srclang, label, src }: Subtitles): HTMLTrackElement {
  return Object.assign(document.createElement('track'), { kind: 'subtitles', srclang, label, src, default: true })
}

/**
 * Shows subtitles over a player in a frame, which can't load them itself but tells how far it has played.
 * Gives back the function that ends it.
 */
export function showOverFrame(frame: HTMLIFrameElement, subtitles: Subtitles): () => void {
  // The browser reads the file; no picture is ever played here.
  const reader = document.createElement('video')
  const track = reader.appendChild(createTrack(subtitles))
  track.track.mode = 'hidden'
  const line = document.createElement('p')
  line.className = 'ov-subtitles'
  line.lang = subtitles.srclang
  frame.after(line)

  const player = new URL(frame.src).origin
  const listen = () => frame.contentWindow?.postMessage(JSON.stringify({ event: 'listening' }), player)
  const handleMessage = ({ source, data }: MessageEvent) => {
    const time = source === frame.contentWindow ? timeIn(data) : undefined
    if (time === undefined) return
    const cues = [...(track.track.cues ?? [])] as VTTCue[]
    const current = cues.filter(({ startTime, endTime }) => startTime <= time && time < endTime)
    line.replaceChildren(...current.map((cue) => cue.getCueAsHTML()))
  }
  frame.addEventListener('load', listen)
  window.addEventListener('message', handleMessage)
  return () => {
    window.removeEventListener('message', handleMessage)
    line.remove()
  }
}

function timeIn(message: unknown): number | undefined {
  try {
    const time = JSON.parse(String(message))?.info?.currentTime
    return typeof time === 'number' ? time : undefined
  } catch {
    return undefined
  }
}
