import { retryMedia } from '#foundation/rest/retryMedia.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** The sounds of one stage. It starts muted, and fetches nothing until that ends. */
export class SoundBoard {
  private readonly addresses = new Map<string, string>()
  private readonly players = new Map<string, HTMLAudioElement>()
  private music?: { key: string; volume: number }
  private muted = true

  get isMuted(): boolean {
    return this.muted
  }

  add(key: string, address: string): void {
    this.addresses.set(key, address)
  }

  /** The music runs on unheard. */
  mute(isMuted: boolean): void {
    const isFirstSound = !isMuted && this.players.size === 0
    this.muted = isMuted
    if (isFirstSound) for (const [key, address] of this.addresses) this.players.set(key, openPlayer(address))
    for (const player of this.players.values()) player.muted = isMuted
    if (isFirstSound && this.music) this.loop(this.music.key, this.music.volume)
  }

  play(key: string): void {
    if (!this.muted) this.start(key)
  }

  loop(key: string, volume: number): void {
    this.music = { key, volume }
    this.start(key, { volume, loop: true })
  }

  stop(): void {
    for (const player of this.players.values()) player.pause()
    this.players.clear()
  }

  private start(key: string, manner?: { volume: number; loop: boolean }): void {
    const player = this.players.get(key)
    if (!player) return
    Object.assign(player, manner, { currentTime: 0 })
    player.play().catch((error) => ErrorLog.warn('SoundBoard -> play', key, error))
  }
}

/** On an iPad a sound that is first heard after the press, such as a game's last, must have been loaded by one. */
function openPlayer(address: string): HTMLAudioElement {
  const player = new Audio(address)
  retryMedia(player)
  player.load()
  return player
}
