import { runInAction } from 'mobx'
import { LessonActiveCardStore, LessonEditStore, LessonToolStore } from '../../commands/lessonToolStores.ts'
import type { LessonEditingController } from '../../editing/LessonEditingController.ts'

/** Has the lesson stores, and so `LessonStage` and the lesson tools, show what a controller holds now. */
export function showInStores(controller: LessonEditingController): void {
  runInAction(() => {
    LessonEditStore.setLesson(controller.getLesson())
    LessonEditStore.setCurrentComponents(controller.getCurrentComponents())
    LessonActiveCardStore.setCard(controller.getLesson(), LessonEditStore.cards, controller.getCurrentCard())
    LessonToolStore.setHasUndo(controller.hasUndo())
    LessonToolStore.setHasRedo(controller.hasRedo())
  })
}
