/*
 * Relays commands from the shell's own pages to the builder's window and keeps a list of who is
 * still waiting for which answer. A request enters that list first and leaves it by an answer of
 * the builder, by one that main gives itself, or by a general failure when there is no builder or
 * it closes.
 */
import {
  BUILDER_COMMANDS,
  type BuilderCommand,
  GENERAL_FAILURE,
  NOT_INITIALIZED,
  ORVANTA_NOT_LOADED,
} from '#common/shell/BUILDER_COMMANDS.ts'
import { readBuilderAddress } from '#common/shell/BUILDER_ROUTES.ts'
import type { Messages } from '#common/shell/messages.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { OWN_PAGES } from '#host/main/ownPages.ts'
import type { HostWindow } from '#host/main/types.ts'
import type { Shell } from '../../shell.ts'
import { answers } from './WebAppWindows.ts'

type Answer = Messages['builder-answer'][0]

/** Passes commands to the builder's page and its answers back to whoever asked. */
export function relayBuilderCommands({ messages, windows }: Pick<Shell, 'messages' | 'windows'>): void {
  // A command type that isn't known is kept as `undefined`; a general failure settles it, too.
  const waiting: Array<{ windowId: string; command: BuilderCommand | undefined }> = []
  // Gives each builder window one close handler, however many commands it gets, without keeping
  // closed windows in memory.
  const watched = new WeakSet<object>()

  // Settled requests leave the list before anything is sent, and a window that asked twice gets
  // one message.
  const answer = (answer: Answer, isMeant: (command: BuilderCommand | undefined) => boolean) => {
    const asked = waiting.filter(({ command }) => isMeant(command))
    for (const request of asked) waiting.splice(waiting.indexOf(request), 1)
    for (const windowId of new Set(asked.map((request) => request.windowId)))
      windows.get(windowId)?.page.send('builder-answer', answer)
  }
  const failAll = () => answer({ eventType: GENERAL_FAILURE, eventData: { error: ORVANTA_NOT_LOADED } }, () => true)

  /** A page that hangs can ask nothing, and closes without its question. Its working copy stays. */
  const leave = async (builder: HostWindow<Messages>, request: Messages['builder-command'][0]) => {
    if (await answers(builder)) return builder.page.send('builder-command', request)
    builder.close()
    // If closing has already run `failAll`, the list is empty and a second call would send
    // nothing. Where another builder has taken the place, its requests are left alone.
    if (windows.get(WINDOW_ID.BUILDER) === builder) failAll()
  }

  const relay = (sender: { windowId: string }, request: Messages['builder-command'][0]) => {
    const command = Object.values(BUILDER_COMMANDS).find(({ commandType }) => commandType === request.commandType)
    // Must come before the early returns below, since `answer` reaches only windows that are in
    // the list.
    waiting.push({ windowId: sender.windowId, command })
    const builder = windows.get(WINDOW_ID.BUILDER)
    if (!builder) return failAll()
    if (!watched.has(builder)) {
      watched.add(builder)
      builder.onClosed(failAll)
    }
    const ownAnswer = command && answerWithoutBuilder(command, builder.page.url())
    if (ownAnswer) return answer(ownAnswer, (asked) => asked === command)
    // Only 'exit' tests first whether the page responds, which can take up to 20 seconds; other
    // commands go out at once.
    if (command === BUILDER_COMMANDS.EXIT) void leave(builder, request)
    else builder.page.send('builder-command', request)
  }

  messages.on('builder-command', relay, OWN_PAGES)
  messages.on('builder-answer', (sender, received) => {
    if (sender.windowId !== WINDOW_ID.BUILDER) return
    // An answer names no asker, so 'current-entity-answer' settles all waiting 'current-entity'
    // requests and leaves an 'exit' waiting.
    answer(received, (command) => command?.success === received.eventType || command?.failure === received.eventType)
  })
}

/** Only pages that show a working copy answer; for what else the window shows, main does. */
function answerWithoutBuilder({ success, failure, commandType }: BuilderCommand, address: string): Answer | undefined {
  if (readBuilderAddress(address)) return undefined
  // With no working copy shown there is nothing to leave, so 'exit' counts as done while other
  // commands fail.
  if (commandType === 'exit') return { eventType: success, eventData: {} }
  return { eventType: failure, eventData: { error: NOT_INITIALIZED } }
}
