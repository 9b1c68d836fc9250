import { type ComponentProps, createContext, useCallback, useContext, useRef } from 'react'

/** Where players were stopped, and how loud they were, by their ids. */
export type Stops = Map<string, Pick<HTMLMediaElement, 'currentTime' | 'volume' | 'muted'>>

/** Within it, a player with an id that comes back stands where it was stopped. */
export const StopsContext = createContext<Stops | undefined>(undefined)

interface FilePlayerProps extends Omit<ComponentProps<'video'>, 'ref' | 'onError' | 'onLoadedMetadata'> {
  kind: 'audio' | 'video'
  /** The browser can't play the file, or not its pictures. */
  onFail(): void
}

/** The browser's player for the sound or film of a file. */
export function FilePlayer({ kind: Player, id, onFail, ...attributes }: FilePlayerProps) {
  const stops = useContext(StopsContext)
  const isKnown = useRef(false)
  const hold = useCallback(
    (player: HTMLVideoElement | null) => {
      if (!player) return
      // While a part of the page waits, its players load already, and nobody hears what they tell.
      if (!isKnown.current && (player.readyState > 0 || player.error)) player.load()
      isKnown.current = true
      if (id) Object.assign(player, stops?.get(id))
      return () => {
        const { currentTime, volume, muted } = player
        if (id) stops?.set(id, { currentTime, volume, muted })
        stopLoading(player)
      }
    },
    [id, stops],
  )
  return (
    <Player
      key={attributes.src}
      ref={hold}
      controls
      preload="metadata"
      {...attributes}
      onError={onFail}
      onLoadedMetadata={async ({ currentTarget }) => {
        if (Player === 'video' && (await hasLostPictures(currentTarget))) onFail()
      }}
    />
  )
}

/**
 * A browser plays the sound of a film whose pictures it can't decode, and reports no error. A sound alone looks the same to it.
 * Only their files differ: such films come from phones, as MP4 or MOV.
 */
async function hasLostPictures({ videoWidth, currentSrc }: HTMLVideoElement): Promise<boolean> {
  if (videoWidth > 0) return false
  // A file that may not be asked plays what it can.
  const answer = await fetch(currentSrc, { method: 'HEAD' }).catch(() => undefined)
  return /^video\/(mp4|quicktime)/.test(answer?.headers.get('Content-Type') ?? '')
}

/** Taken out of the page, a player still loads on. */
function stopLoading(player: HTMLMediaElement): void {
  player.pause()
  // React also lets go of an element that stays, such as while a part of the page waits.
  queueMicrotask(() => {
    if (player.isConnected) return
    player.removeAttribute('src')
    player.load()
  })
}
