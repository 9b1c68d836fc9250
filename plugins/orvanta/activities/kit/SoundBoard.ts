import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

/** The sounds of one stage. It starts muted, and fetches nothing until that ends. */
export class SoundBoard {
  private readonly addresses = new Map<string, string>()
  private readonly players = new Map<string, HTMLAudioElement>()
  private music?: { key: string; volume: number }
  private muted = true
  private readonly place: HTMLElement

  /** The players stand in that element, where all that plays on a page is found. */
  constructor(place: HTMLElement) {
    this.place = place
  }

  get isMuted(): boolean {
    return this.muted
  }

  add(key: string, address: string): void {
    this.addresses.set(key, address)
  }

  /** The music runs on unheard. */
  mute(isMuted: boolean): void {
    this.muted = isMuted
    if (!isMuted && this.players.size === 0)
      for (const [key, address] of this.addresses) this.players.set(key, this.openPlayer(address))
    for (const player of this.players.values()) player.muted = isMuted
    // A class that was to be quiet has stopped it.
    const isStill = this.music && this.players.get(this.music.key)?.paused
    if (!isMuted && this.music && isStill) this.loop(this.music.key, this.music.volume)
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

  /** On an iPad a sound that is first heard after the press, such as a game's last, must have been loaded by one. */
  private openPlayer(address: string): HTMLAudioElement {
    const player = new Audio(address)
    this.place.append(player)
    player.load()
    return player
  }
}
