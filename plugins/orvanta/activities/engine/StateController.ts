/*
 * Holds the state of a game and runs the hooks that others have added for its changes. A change
 * first runs the exit hooks of the state that is left, then the enter hooks of the new one, and
 * stores the new state last. Exit hooks exist for the start and the pause alone.
 */
import { namesOf } from '#foundation/constants/namesOf.ts'
import { Signal } from '../kit/Signal.ts'

export const STATES = namesOf('START_GAME', 'PLAYING_GAME', 'PAUSE_GAME', 'RESTART_GAME', 'GAME_OVER')

export type GameState = keyof typeof STATES

type Hook = () => void

/** It refuses no transition: what a state means lies in the hooks. */
export class StateController {
  /**
   * Empty until the first `setState`, which therefore runs no exit hooks.
   */
  private currentState: GameState | '' = ''
  private readonly onEnter: Record<GameState, Signal> = {
    START_GAME: new Signal(),
    PLAYING_GAME: new Signal(),
    PAUSE_GAME: new Signal(),
    RESTART_GAME: new Signal(),
    GAME_OVER: new Signal(),
  }
  private readonly onExit = { START_GAME: new Signal(), PAUSE_GAME: new Signal() }

  /** During the hooks it is still the state that is left. */
  getCurrentState(): GameState | '' {
    return this.currentState
  }

  setState(state: GameState): void {
    const left = this.currentState
    // From PAUSE_GAME to PLAYING_GAME, the exit hooks of the pause run before the enter hooks of
    // playing. Setting PAUSE_GAME twice runs both its exit and its enter hooks the second time.
    if (left === 'START_GAME' || left === 'PAUSE_GAME') this.onExit[left].dispatch()
    this.onEnter[state].dispatch()
    this.currentState = state
  }

  addOnEnterStartGameMethod(hook: Hook): void {
    this.onEnter.START_GAME.add(hook)
  }

  addOnExitStartGameMethod(hook: Hook): void {
    this.onExit.START_GAME.add(hook)
  }

  addOnEnterPauseGameMethod(hook: Hook): void {
    this.onEnter.PAUSE_GAME.add(hook)
  }

  addOnExitPauseGameMethod(hook: Hook): void {
    this.onExit.PAUSE_GAME.add(hook)
  }

  addOnPlayingGameMethod(hook: Hook): void {
    this.onEnter.PLAYING_GAME.add(hook)
  }

  addOnRestartGameMethod(hook: Hook): void {
    this.onEnter.RESTART_GAME.add(hook)
  }

  addOnGameOverMethod(hook: Hook): void {
    this.onEnter.GAME_OVER.add(hook)
  }
}
