import { CONSTANTS } from '#foundation/constants/CONSTANTS.ts'

export interface BuilderConfig {
  /** One of the lesson modes; only the builder's shows anything. */
  mode?: number
  /** The desktop shell's offline builder or whiteboard. */
  isLocalApp?: boolean
  isWhiteboard?: boolean
}

export interface BuilderRoute {
  /** Without one, a lesson is made. */
  lessonId?: string
  cardId?: string
  /** The drive's folder for a new lesson. */
  directoryId?: string
}

const DIRECTORY = 'directory'

/** Reads "", "directory/F", "L", "L/C" and "L/directory/F". */
export function readBuilderRoute([first, second, third]: readonly string[]): BuilderRoute {
  if (first === DIRECTORY) return { directoryId: second }
  return second === DIRECTORY
    ? { lessonId: first, directoryId: third }
    : { lessonId: first || undefined, cardId: second }
}

export const isBuilderMode = ({ mode = CONSTANTS.LESSON.MODE.BUILDER }: BuilderConfig): boolean =>
  mode === CONSTANTS.LESSON.MODE.BUILDER
