import { Board } from './Board.ts'

/** Connects the board when the application starts. */
export const BoardService = {
  start: () => Board.connect(),
}
