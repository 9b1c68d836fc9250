import { type BusCall, channels } from '../../bus/channels.ts'

const ADDRESS = /^lesson\./

/** Where the editors of one lesson hear of each other's changes. They send them to the server, which passes them on. */
export const lessonChannels = channels({
  'lesson.server': {
    send: isEditor,
    receive: ({ bus, who, heard }, body) => {
      // Few messages name their lesson: it is the one at whose channel the editor listens.
      const address = heard.findLast((each) => ADDRESS.test(each))
      if (address) bus.relay(address, body, who)
    },
  },
  'lesson.:lesson': { hear: isEditor },
})

function isEditor({ who }: BusCall): boolean {
  return who.user?.type === 'STAFF' && who.user.permissions.includes('LESSON_ACCESS')
}
