import type { BuilderSetup } from '../packs/builder/BuilderSetup.ts'
import PackBuilderPage from '../packs/PackBuilderPage.ts'
import { COURSE_SETUP } from './COURSE_SETUP.ts'

/** Where a course is put together of units. */
export default class CourseBuilderPage extends PackBuilderPage {
  override get setup(): BuilderSetup {
    return COURSE_SETUP
  }
}
