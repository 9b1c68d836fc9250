/*
 * Gives the game's sounds their methods on top of the engine game's sound board, which also holds
 * the mute state. The keys of `SOUNDS.AUDIO` are the link: `preload` adds the files under them,
 * and the play methods ask for the same keys, so a renamed key has to change in both places.
 */
import { ACTIVITY_CONSTANTS } from '../ACTIVITY_CONSTANTS.ts'
import { SOUNDS } from '../assets/SOUNDS.ts'
import type { SoundBoard } from '../kit/SoundBoard.ts'
import type { ActivityGame } from './ActivityGame.ts'

const MUSIC_VOLUME = 0.25

/** Every game starts muted, also one that is played again. */
export class SoundController {
  private readonly sounds: SoundBoard

  constructor(game: ActivityGame) {
    this.sounds = game.getEngineGame().sounds
  }

  preload(): void {
    for (const [key, { FILE_DATA }] of Object.entries(SOUNDS.AUDIO)) {
      // The first entry of `SOUNDS.TYPE` is the ending used for all files.
      this.sounds.add(key, `${ACTIVITY_CONSTANTS.SOUND_ASSET_LOCATION}/${FILE_DATA.name}${SOUNDS.TYPE[0]}`)
    }
  }

  create(): void {
    // Started here because `muteAudio` just switches the board and starts no music itself.
    this.playBackgroundMusic()
    this.muteAudio(true)
  }

  muteAudio(isMuted: boolean): void {
    this.sounds.mute(isMuted)
  }

  getIsAudioMuted(): boolean {
    return this.sounds.isMuted
  }

  playBackgroundMusic(): void {
    this.sounds.loop('BACKGROUND_MUSIC', MUSIC_VOLUME)
  }

  playCorrectAnswer(): void {
    this.sounds.play('CORRECT_ANSWER')
  }

  playIncorrectAnswer(): void {
    this.sounds.play('INCORRECT_ANSWER')
  }

  playPauseGame(): void {
    this.sounds.play('PAUSE_GAME')
  }

  playResumeGame(): void {
    this.sounds.play('RESUME_GAME')
  }

  playGameOver(): void {
    this.sounds.play('GAME_OVER')
  }

  playMouseClick(): void {
    this.sounds.play('MOUSE_CLICK')
  }
}
