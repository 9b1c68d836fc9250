import { BUILDER_COMMANDS, NOT_INITIALIZED, USER_CANCELLED } from '#common/shell/BUILDER_COMMANDS.ts'
import { type BuilderAddress, readBuilderAddress } from '#common/shell/BUILDER_ROUTES.ts'
import { i18n } from '#common/shell/i18n.ts'
import { WINDOW_ID } from '#common/shell/windowId.ts'
import { showWindow } from '#common/shell/windowUtils.ts'
import type { ManagedWindow } from '#host/types.ts'
import { host } from '../host.ts'
import { dialogs } from '../services/dialogs.ts'

/** What this page shows, in the builder's window. */
export function getCurrentEntityDetails(): BuilderAddress | undefined {
  return readBuilderAddress(location.href)
}

export function isBuilderOfType(route: string): boolean {
  return host.windowId === WINDOW_ID.BUILDER && getCurrentEntityDetails()?.route === route
}

/** The window in which the open entity is edited, over which its questions stand: the builder's or the whiteboard. */
export function getOrvantaWindow(id = host.windowId): ManagedWindow | undefined {
  return host.windows.get(id)
}

/** The index of the pressed button, -1 when the question was closed. It shows what it is about, also under another window. */
export function showSaveDialog(withoutSaveAs: boolean): Promise<number> {
  const texts = i18n.components.panels.Apps
  showWindow(host.windowId)
  return dialogs.message({
    parent: getOrvantaWindow()?.id,
    title: texts.saveDialogTitle,
    message: texts.saveDialogMessage,
    buttons: [texts.exitWOSaving, ...(withoutSaveAs ? [] : [texts.saveAsDialog]), texts.saveDialog],
  })
}

/**
 * Asks what becomes of unsaved changes and does it. Rejects with the reason when the teacher stays; a save that failed
 * has said so itself.
 */
export async function settleChanges(hasFile: boolean, save: (saveAs: boolean) => Promise<unknown>): Promise<void> {
  const button = await showSaveDialog(!hasFile)
  if (button === -1) return Promise.reject(-1)
  if (button === 0) return
  const saveAs = hasFile && button === 1
  try {
    await save(saveAs)
  } catch {
    return Promise.reject(USER_CANCELLED)
  }
}

interface BuilderAnswers {
  /** Leaves what is open; rejects with the reason when it stays. */
  exit(): Promise<unknown>
  /** For lessons only; nothing before one is loaded. */
  activeCards?(): object[] | undefined
  /** The working copy, if it may have changed since the page was opened. */
  containerFolder?(): string | undefined
}

/** Answers other windows for the builder of one kind, as long as this page shows it. */
export function answerBuilderCommands(route: string, answers: BuilderAnswers): void {
  const answer = (eventType: string, eventData: unknown) => host.send('builder-answer', { eventType, eventData })
  let isLeaving = false
  host.on('builder-command', async ({ commandType }) => {
    const { ACTIVE_CARDS, CURRENT_ENTITY, EXIT } = BUILDER_COMMANDS
    if (!isBuilderOfType(route)) return
    switch (commandType) {
      case EXIT.commandType:
        // One question is enough: its answer reaches all who have asked by then.
        if (isLeaving) return
        isLeaving = true
        await answers.exit().then(
          () => answer(EXIT.success, {}),
          (reason) => answer(EXIT.failure, { error: reason instanceof Error ? reason.message : reason }),
        )
        isLeaving = false
        break
      case CURRENT_ENTITY.commandType:
        answer(CURRENT_ENTITY.success, {
          containerFolder: answers.containerFolder?.() ?? getCurrentEntityDetails()?.entityId,
        })
        break
      case ACTIVE_CARDS.commandType: {
        const cards = answers.activeCards?.()
        if (cards) answer(ACTIVE_CARDS.success, cards)
        else answer(ACTIVE_CARDS.failure, { error: NOT_INITIALIZED })
      }
    }
  })
}
