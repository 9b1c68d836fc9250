import { type ComponentProps, createContext, useCallback, useContext, useState } from 'react'

/** Where players were stopped, and how loud they were, by their ids and files. */
export type Stops = Map<string, Pick<HTMLMediaElement, 'currentTime' | 'volume' | 'muted'>>

/** Within it, a player with an id that comes back stands where it was stopped. */
export const StopsContext = createContext<Stops | undefined>(undefined)

interface FilePlayerProps extends Omit<ComponentProps<'video'>, 'ref' | 'onError' | 'onLoadedMetadata'> {
  kind: 'audio' | 'video'
  /** The browser can't play the file, or not its pictures. */
  onFail(): void
}

/** The browser's player for the sound or film of a file. */
export function FilePlayer({ kind: Player, id, src, onFail, ...attributes }: FilePlayerProps) {
  const [ownStops] = useState<Stops>(() => new Map())
  const stops = useContext(StopsContext) ?? ownStops
  const hold = useCallback(
    (player: HTMLVideoElement | null) => {
      if (!player || !src) return
      const name = `${id} ${src}`
      // Not before: while a part of the page waited, it would load already, and nobody would hear what it tells.
      Object.assign(player, { src }, stops.get(name))
      return () => {
        const { currentTime, volume, muted } = player
        stops.set(name, { currentTime, volume, muted })
        player.pause()
        // Taken out of the page, it would still load on.
        player.removeAttribute('src')
        player.load()
      }
    },
    [id, src, stops],
  )
  return (
    <Player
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
