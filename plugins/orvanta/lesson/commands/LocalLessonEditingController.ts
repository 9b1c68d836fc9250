import { LessonEditingController, type LessonEditingParams } from '../editing/LessonEditingController.ts'
import { OfflineCollabStub } from '../editing/OfflineCollabStub.ts'

/** For previews and a learner's card: edits stay on this page, and no channel is joined. */
export class LocalLessonEditingController extends LessonEditingController {
  constructor({
    DataTransmitter = OfflineCollabStub,
    DataHandler = OfflineCollabStub,
    ...params
  }: LessonEditingParams) {
    super({ ...params, DataTransmitter, DataHandler, isLocalApp: true })
  }
}
