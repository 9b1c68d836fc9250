/*
 * Builds the three prompts once, together with the game, and lets the hooks of the state
 * controller drop them in and dismiss them. The buttons don't touch the prompts: those of the
 * start and pause prompts set the next state, and leaving the old one is what dismisses them. The
 * end of the game goes by the game's timer instead, so its prompt comes some time after the state
 * has changed.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { ActivityGame } from '../ActivityGame.ts'
import { GameOverPrompt } from './GameOverPrompt.ts'
import { GamePrompt } from './GamePrompt.ts'

/** The last answer is seen for so many milliseconds before the prompt covers it. */
const GAME_OVER_DELAY = 1500

/** Shows the start, pause and game-over prompts as the game's state changes. */
export class PromptController {
  private readonly startPrompt: GamePrompt
  private readonly pausePrompt: GamePrompt
  private readonly gameOverPrompt: GamePrompt
  private readonly game: ActivityGame

  constructor(activityGame: ActivityGame) {
    this.game = activityGame
    const { startGame, pauseGame, gameOver } = lang.activity.player.prompts
    const states = activityGame.getStateController()
    const sounds = activityGame.getSoundController()
    // Start and pause prompts share this: both show the instructions, and both buttons lead to
    // PLAYING_GAME.
    const toPlay = {
      activityGame,
      body: activityGame.getGameInstructions(),
      onClick: () => states.setState('PLAYING_GAME'),
    }
    this.startPrompt = new GamePrompt({
      ...toPlay,
      title: activityGame.getGameTitle(),
      buttonText: startGame.playButtonText,
    })
    this.startPrompt.getPromptBackdrop().setVisible(false)
    this.pausePrompt = new GamePrompt({
      ...toPlay,
      title: pauseGame.promptTitle,
      buttonText: pauseGame.resumeButtonText,
    })
    this.gameOverPrompt = new GameOverPrompt({
      activityGame,
      title: gameOver.promptTitle,
      body: gameOver.gameOverText,
      buttonText: gameOver.playAgainButtonText,
      onClick: () => activityGame.restart(),
    })

    states.addOnEnterStartGameMethod(() => this.startPrompt.dropIn())
    states.addOnExitStartGameMethod(() => this.startPrompt.dismiss())
    states.addOnEnterPauseGameMethod(() => {
      sounds.playPauseGame()
      this.pausePrompt.dropIn()
    })
    // Runs whichever state follows the pause, so also when the game ends from there and not just
    // after the resume button.
    states.addOnExitPauseGameMethod(() => {
      this.pausePrompt.dismiss()
      sounds.playResumeGame()
    })
    states.addOnGameOverMethod(() => activityGame.getTimer().addTimerEvent(GAME_OVER_DELAY, () => this.showGameOver()))
  }

  private showGameOver(): void {
    // The game may have been paused, and even resumed, since its last point.
    this.pausePrompt.dismiss()
    // Set only when the prompt comes, not when the state changes.
    this.game.getEngineGame().world.inert = true
    this.game.getSoundController().playGameOver()
    this.gameOverPrompt.dropIn()
  }
}
