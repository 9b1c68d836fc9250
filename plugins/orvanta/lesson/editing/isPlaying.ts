import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import type { EditEvent } from './EditEvent.ts'

const TRIALS: string[] = [
  COMPONENT_EVENT.STYLES_UPDATE,
  COMPONENT_EVENT.BATCH_STYLES_UPDATE,
  COMPONENT_EVENT.REMOVE,
  COMPONENT_EVENT.BATCH_REMOVE,
]

/** Whoever moves or removes something before a class, or in the preview, plays; what is typed or added there stays. */
export function isPlaying({ type, isPlayed, typedInto, skipHistory }: EditEvent): boolean {
  return isPlayed ?? (TRIALS.includes(type) && !typedInto && !skipHistory)
}
