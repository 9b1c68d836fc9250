import type { Bus } from '../../bus/Bus.ts'
import { lessonAddress } from '../lessons/presence.ts'

/** What is in the drive has changed hands: whoever has a lesson or an item bank open, and may no longer edit it, leaves it. */
export function closeLost({ bus }: { bus: Bus }): void {
  bus.review(lessonAddress(''), '/item-bank/')
}
