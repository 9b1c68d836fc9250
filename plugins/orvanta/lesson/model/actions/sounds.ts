import { Environment } from '#foundation/rest/Environment.ts'
import { mayPlayByItself } from '#foundation/richText/addresses.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** The sounds of actions that are playing. */
const playing = new Set<HTMLAudioElement>()

export function playSound(url = ''): void {
  if (!url || !mayPlayByItself(url)) return
  const sound = new Audio(url.startsWith('/fundara') ? Environment.getMappedURL(url) : url)
  playing.add(sound)
  sound.onended = () => playing.delete(sound)
  sound.play().catch((error) => ErrorLog.error('ComponentRuntime -> playSound', error))
}

/** For when their card is left, or the class is to be quiet. */
export function stopSounds(): void {
  for (const sound of playing) sound.pause()
  playing.clear()
}
