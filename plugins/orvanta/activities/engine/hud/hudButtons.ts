/*
 * The buttons of the hud, which set their name and icons when they are created and pass a click on
 * to the game. Restart calls the game itself, pause goes through the state controller, and sound
 * switches the mute and then its own icon.
 */
import { lang } from '#foundation/locale/lang.ts'
import { IconButton } from '../../objects/IconButton.ts'
import type { SpriteObject } from '../../objects/SpriteObject.ts'

export class RestartGameButton extends IconButton {
  protected override _create(): void {
    // Set before the base class creates the button, so the name is in the config by then.
    this.config.name = lang.activity.player.hud.restart
    super._create()
    this.addIcon('RESTART_ICON')
  }

  protected override _onClickEvent(): void {
    this.game.restart()
  }
}

export class PauseGameButton extends IconButton {
  protected override _create(): void {
    this.config.name = lang.activity.player.hud.pause
    super._create()
    this.addIcon('PAUSE_ICON')
    // The pause is ended elsewhere, so the button learns of it by this hook.
    this.game.getStateController().addOnExitPauseGameMethod(() => this.enabled(true))
  }

  protected override _onClickEvent(): void {
    // Disabled first, so that a second click can't enter the pause again and rerun its hooks.
    this.enabled(false)
    this.game.getStateController().setState('PAUSE_GAME')
  }
}

export class SoundControlButton extends IconButton {
  declare private onIcon: SpriteObject
  declare private offIcon: SpriteObject

  protected override _create(): void {
    super._create()
    this.onIcon = this.addIcon('AUDIO_ON_ICON')
    this.offIcon = this.addIcon('AUDIO_OFF_ICON')
    // Needs both icons, and gives the button its first description.
    this.showState()
  }

  protected override _onClickEvent(): void {
    const sounds = this.game.getSoundController()
    sounds.muteAudio(!sounds.getIsAudioMuted())
    this.showState()
  }

  private showState(): void {
    const audioOff = this.game.getSoundController().getIsAudioMuted()
    this.onIcon.setVisible(!audioOff)
    this.offIcon.setVisible(audioOff)
    // Tells what a click will do and not how things stand: a muted game offers `soundOn`.
    this.getRootSprite().describe('button', lang.activity.player.hud[audioOff ? 'soundOn' : 'soundOff'])
  }
}
