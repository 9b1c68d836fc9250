import { COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { listOf } from '../model/actions/runtime.ts'
import type { NewComponent } from '../model/Component.ts'
import { isInk } from '../model/operations/resizeCard.ts'
import type { StyleChange } from '../model/PropertyChange.ts'
import type { EditEvent } from './EditEvent.ts'

const MOVES: string[] = [COMPONENT_EVENT.STYLES_UPDATE, COMPONENT_EVENT.BATCH_STYLES_UPDATE]
const REMOVALS: string[] = [COMPONENT_EVENT.REMOVE, COMPONENT_EVENT.BATCH_REMOVE]

/** Whoever moves or removes something before a class, or in the preview, plays; what is typed, drawn and erased stays. */
export function isPlaying(event: EditEvent): boolean {
  const { type, isPlayed, typedInto, skipHistory } = event
  const isTrial = MOVES.includes(type) || (REMOVALS.includes(type) && !isErasing(event))
  return isPlayed ?? (isTrial && !typedInto && !skipHistory)
}

/** Of what is played, what only hides and shows: a student who solves an exercise in the preview keeps all the rest. */
export function isUncovering({ type, data }: EditEvent): boolean {
  const changes = type === COMPONENT_EVENT.BATCH_STYLES_UPDATE ? (data?.components as StyleChange[]) : []
  const properties = changes.flatMap((one) => one.changes.styles.flat()).map(({ property }) => property)
  return properties.length > 0 && properties.every((one) => one === 'visibility')
}

function isErasing({ data = {} }: EditEvent): boolean {
  const removed = listOf(data.components ?? data.component) as NewComponent[]
  return removed.every((one) => isInk(one))
}
