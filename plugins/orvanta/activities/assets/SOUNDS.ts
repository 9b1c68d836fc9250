/**
 * Describes each sound by its key and a file name without ending, to which one from TYPE belongs;
 * the generic parameter keeps every key a literal type.
 */
const sound = <Key extends string>(KEY: Key, name: string) => ({ KEY, FILE_DATA: { name } })

export const SOUNDS = {
  AUDIO: {
    BACKGROUND_MUSIC: sound('BACKGROUND_MUSIC', 'music'),
    CORRECT_ANSWER: sound('CORRECT_ANSWER', 'right'),
    INCORRECT_ANSWER: sound('INCORRECT_ANSWER', 'wrong'),
    PAUSE_GAME: sound('PAUSE_GAME', 'pause'),
    RESUME_GAME: sound('RESUME_GAME', 'resume'),
    GAME_OVER: sound('GAME_OVER', 'fanfare'),
    MOUSE_CLICK: sound('MOUSE_CLICK', 'tick'),
  },
  /** The endings in which every sound is there. */
  TYPE: ['.wav'],
} as const
