/*
 * Puts a class's feed in the centre, under a roster card and a status column that depend on the
 * role, the student count and the kind of node. Where the cloud is enabled, the side panels fill
 * the right column. Adding a student is not done here: the card's callback becomes the STUDENT_ADD
 * event.
 */
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { GettingStartedRosterCard } from '../roster/GettingStartedRosterCard.tsx'
import { ClassStatusColumn } from '../status/ClassStatusColumn.tsx'
import { NODE_TYPES } from '../tree/nodes.ts'
import { ClassFeed } from './ClassFeed.tsx'
import { viewOf } from './ClassModule.tsx'
import { ClassPageView } from './ClassPageView.ts'
import { countStudents } from './classRules.ts'
import { SidePanels } from './side/SidePanels.tsx'

/** A class's feed beside the shortcuts. Its teachers also see what is missing, and at its home how the work stands. */
export class TeacherClassDetailView extends ClassPageView {
  override get EVENTS() {
    return { ...super.EVENTS, STUDENT_ADD: 'student:add' }
  }

  override init(options: object): void {
    // Hides the right column under the same condition that keeps afterRender from filling it, so
    // the two checks must change together.
    super.init({ layout: this.LAYOUT_TYPES.DUAL_HANDLE, hideRightColumn: !AppConfig.isCloudEnabled(), ...options })
  }

  override afterRender(): void {
    super.afterRender()
    const classInfo = this.context
    const isTeacher = !UserContext.isStudent()
    // Worked out once per afterRender, outside the drawn function, as are the role and the kind of
    // node.
    const isEmpty = countStudents(classInfo.classDetail) === 0
    const showsStatus = classInfo.type === NODE_TYPES.HOMEPAGE
    // The event carries the class detail as its item, so a listener need not look the class up.
    const handleStudentAdd = () => this.trigger(this.EVENTS.STUDENT_ADD, { item: classInfo.classDetail })
    void this.renderCenter(
      viewOf(() => (
        <div className="ov-stack">
          {isTeacher && isEmpty && (
            <GettingStartedRosterCard classDetail={classInfo.classDetail} onStudentAdd={handleStudentAdd} />
          )}
          {isTeacher && showsStatus && <ClassStatusColumn classInfo={classInfo} />}
          <ClassFeed classInfo={classInfo} scrollContainer={this.scrollingContainerDOM} />
        </div>
      )),
    )
    if (AppConfig.isCloudEnabled())
      void this.renderRight(
        viewOf(() => <SidePanels classInfo={classInfo} />),
        true,
      )
  }
}
