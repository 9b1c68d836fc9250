/*
 * Lists links that start new work, filtered by role and permission. The drive menu is loaded to
 * find a folder in which activities, assessments and notebooks are to be made; the links are there
 * before it arrives and gain the folder afterwards. The quick poll is the exception among them: a
 * click on it opens a session dialog instead of following its route.
 */
import clsx from 'clsx'
import { type MouseEvent, useState } from 'react'
import { ResourceProviderService } from '#drive/services/ResourceProviderService.ts'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { SessionModalWithStore } from '#presenter/open-class/SessionModalWithStore.tsx'
import { Icon, TitledCard } from '../blocks.tsx'

interface QuickFeaturesProps {
  wrapperCls?: string
  /**
   * With neither role set no feature is listed, and the card shows its heading alone.
   */
  isStudent?: boolean
  isTeacher?: boolean
}

/** Shortcuts to what is begun most often. */
export function QuickFeatures({ wrapperCls, isStudent = false, isTeacher = false }: QuickFeaturesProps) {
  const [showSessionModal, setShowSessionModal] = useState(false)
  const menu = useLoaded('', () => ResourceProviderService.getDriveMenu(true, undefined, false))
  // The first drive of the first menu entry. Every step is optional, so a menu that is still
  // loading, has failed or is empty gives undefined.
  const driveFolderID = menu.value?.data?.[0]?.orvantaDrives?.[0]?.id
  // Without a folder the builders keep their work in the user's own.
  const inDrive = driveFolderID ? `directory/${driveFolderID}` : ''
  const isUser = isTeacher || isStudent
  // Lessons are open to both roles with the permission, while assessments are for teachers and
  // notebooks for students only.
  const makesLessons = isUser && UserStore.hasPermission('LESSON_ACCESS')
  const makesAssessments = isTeacher && UserStore.hasPermission('ASSESSMENT_ACCESS')
  const makesNotebooks = isStudent && UserStore.hasPermission('NOTES_ACCESS')
  // Whiteboards and polls are lessons, too.
  const presents = isTeacher && makesLessons && !DesktopBridge.isDesktopApp()
  const texts = lang.elementQuickFeatures
  // Each row holds an id, the text, the icon classes, the route and whether it is listed. With a
  // folder "f1" the activity link is "#!/edit-activity/directory/f1", without one
  // "#!/edit-activity/". The order here is the order on screen.
  const features = [
    ['instantWhiteboard', texts.instantWhiteboard, 'whiteboard k-whiteboard', 'presenter/instantwhiteboard', presents],
    ['quickPoll', texts.quickPoll, 'poll k-poll', 'class', presents],
    ['newLesson', texts.newLesson, 'resource-icon-lesson k-lesson', 'planner/', makesLessons],
    ['newActivity', texts.newActivity, 'puzzle-piece k-activity', `edit-activity/${inDrive}`, isUser],
    [
      'newQuiz',
      texts.newQuizOrTest,
      'resource-icon-assessment k-assessment',
      `assessment-builder/${inDrive}`,
      makesAssessments,
    ],
    ['newNotebook', texts.newNotebook, 'resource-icon-notebook k-notebook', `edit-notebook/${inDrive}`, makesNotebooks],
  ] as const
  // Stops the link from leading to its route, so that the dialog opens over the present page. The
  // dialog is drawn for teachers only, which suffices because the poll is listed only for them.
  const handlePollClick = (event: MouseEvent) => {
    event.preventDefault()
    setShowSessionModal(true)
  }
  return (
    <TitledCard
      title={lang.class.teacher.dashboard.quickFeatures}
      className={clsx('quick-features mod-rows', wrapperCls)}
    >
      {features
        .filter(([, , , , isListed]) => isListed)
        .map(([id, text, icon, route]) => (
          <a
            key={id}
            className={`list-item mod-slim quick-features__${id}`}
            href={`#!/${route}`}
            onClick={id === 'quickPoll' ? handlePollClick : undefined}
          >
            <Icon name={icon} className="ov-class-kind" />
            {text}
          </a>
        ))}
      {isTeacher && (
        <SessionModalWithStore active={showSessionModal} isQuickPoll onExit={() => setShowSessionModal(false)} />
      )}
    </TitledCard>
  )
}
