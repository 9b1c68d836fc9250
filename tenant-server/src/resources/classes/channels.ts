import type { Bus } from '../../bus/Bus.ts'
import { channels } from '../../bus/channels.ts'
import { teachesClass } from './rights.ts'

/** A class's teachers hear here that its list has changed. They read it anew. */
export const classChannels = channels({
  'class.:class': {
    hear: ({ db, who, params }) => who.user !== undefined && teachesClass(db, who.user.id, params.class),
  },
})

export function tellRoster(bus: Bus, classId: string): void {
  bus.publish(`class.${classId}`, {})
}
