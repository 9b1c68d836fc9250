/*
 * Each entry is a function from a bar's props to a description of one command: its look, whether
 * it is disabled, and the action to run. The stores are read during that call, so a description
 * holds only for its moment, and whoever shows it has to call again when the stores change. Edits
 * leave through the handlers in the props, while the carousel and the zoom change the tool store
 * directly.
 */
import { CARD_EVENT, COMPONENT_EVENT } from '#foundation/constants/LESSON_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import {
  LessonActiveCardStore as active,
  LessonEditStore,
  LessonToolStore as tools,
} from '#lesson/commands/lessonToolStores.ts'
import { sendEdit } from '#lesson/commands/sendEdit.ts'
import { hasPendingChanges } from '#lesson/stage/card/pendingChanges.ts'
import { stepHistory } from '../bar/card/stepHistory.ts'
import type { Command } from './frame/PanelMenu.tsx'
import type { LessonToolProps } from './frame/ToolBar.tsx'

/** Notes and bubbles of a polling card come back by it like everything else. */
const hasNoHistory = () => active.disableTools && !active.isPollCard

/** What acts at once, as it stands now. A bar shows it as a button, a menu as an entry. */
export const COMMANDS = {
  previous: ({ onNavigate }) => ({
    icon: 'p-icon-arrow-left',
    tooltip: lang.lessonTools.toolNavPrevious,
    disabled: active.first,
    repeats: true,
    action: () => onNavigate?.('previous'),
  }),
  next: ({ onNavigate }) => ({
    icon: 'p-icon-arrow-right',
    tooltip: lang.lessonTools.toolNavNext,
    disabled: active.last,
    repeats: true,
    action: () => onNavigate?.('next'),
  }),
  // Pending changes are enough to enable it even while hasUndo is false. Redo has no such second
  // source.
  undo: (src) => ({
    icon: 'p-icon-undo',
    tooltip: lang.lessonTools.toolUndo,
    disabled: hasNoHistory() || !(tools.hasUndo || hasPendingChanges()),
    repeats: true,
    action: () => stepHistory(src),
  }),
  redo: (src) => ({
    icon: 'p-icon-redo',
    tooltip: lang.lessonTools.toolRedo,
    disabled: hasNoHistory() || !tools.hasRedo,
    repeats: true,
    action: () => stepHistory(src, true),
  }),
  // It tests disableTools itself and not hasNoHistory, so a poll card whose tools are disabled can
  // undo but not restore.
  restore: (src) => ({
    icon: 'p-icon-refresh',
    tooltip: lang.lessonTools.toolCardReset,
    disabled: active.disableTools || !tools.hasUndo || active.isSegmentCard,
    action: () => sendEdit(src.onCardEvent, { src, type: CARD_EVENT.RESET, data: { cardId: active.card?.id } }),
  }),
  remove(src) {
    // Only the first selected component goes: with a and b selected, the event carries a. It is
    // taken when the description is built, not at the press, and an empty selection leaves it
    // undefined, which disables the command.
    const [component] = LessonEditStore.currentComponents
    const data = { cardId: active.card?.id, component }
    return {
      icon: 'p-icon-trash-o',
      tooltip: lang.lessonTools.toolComponentDelete,
      disabled: active.disableTools || !component,
      action: () => sendEdit(src.onComponentEvent, { src, type: COMPONENT_EVENT.REMOVE, data }),
    }
  },
  carousel: () => ({
    icon: 'p-icon-tool-carousel',
    tooltip: lang.lessonTools.toolCarousel,
    sticky: tools.showCarousel,
    action: () => tools.toggleShowCarousel(),
  }),
  resetView: () => ({
    icon: 'p-icon-fullscreen-exit',
    tooltip: lang.lessonTools.toolZoomReset,
    disabled: active.disableTools,
    action() {
      tools.setZoom(undefined)
      tools.setZoomOverride(false)
    },
  }),
  exit: ({ onExit }) => ({
    icon: 'p-icon-sign-out',
    tooltip: lang.lessonTools.toolExit,
    wrapperCls: 'ov-lesson-tools-exit',
    action: () => onExit?.(),
  }),
} satisfies Record<string, (props: LessonToolProps) => Command & { sticky?: boolean; wrapperCls?: string }>
