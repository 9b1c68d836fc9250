import { logService } from '#common/LogService.ts'
import { screenSnapshotService } from '../../services/captures/snapshotServices.ts'
import type { ActiveCard } from '../panelProps.ts'
import { PollUtils } from './PollUtils.ts'

/** What the students may see with a question. */
export const CARD_TYPE = { SCREEN: 'screen', BLANK: 'blank-card', IMAGE: 'image', LESSON: 'lesson-card' } as const

export interface CardChoice {
  type: (typeof CARD_TYPE)[keyof typeof CARD_TYPE]
  /** The address of the chosen picture. */
  thumb?: string
}

export const BLANK_CHOICE: CardChoice = { type: CARD_TYPE.BLANK }

const BLANK_CARD: ActiveCard = { card: { type: 'STANDALONE' }, index: -1 }

/** The card that goes out with a poll now; none when the lesson's card can't leave this computer. */
export async function prepareCard(
  { type, thumb }: CardChoice,
  requestActiveCard?: () => Promise<ActiveCard>,
): Promise<ActiveCard | undefined> {
  if (type === CARD_TYPE.LESSON) {
    const active = await requestActiveCard?.()
    if (!active || !PollUtils.isCardShareable(active.card)) return undefined
    return { card: await PollUtils.convertLocalImagesToBase64(active.card), index: active.index }
  }
  // The screen may show something else by now.
  const picture = type === CARD_TYPE.SCREEN ? await captureScreen() : thumb
  return picture ? { card: await PollUtils.createPictureCard(picture), index: -1 } : BLANK_CARD
}

/** A poll goes out also without its picture. */
function captureScreen(): Promise<string | undefined> {
  return screenSnapshotService.capture().catch((error) => void logService.warn('PollPanel -> captureScreen', error))
}
