import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { inTime } from '#foundation/events/inTime.ts'
import { lang } from '#foundation/locale/lang.ts'
import { listNames } from '#foundation/locale/listNames.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { CloseableConfirmationWidget } from '#ui-kit/legacy/windows/CloseableConfirmationWidget.tsx'
import { type ConfirmOptions, ConfirmWindow } from '#ui-kit/legacy/windows/ConfirmWindow.tsx'
import { ask } from '#ui-kit/modals/ask.tsx'
import { folderName } from '../list/itemLabels.ts'
import type { Folder } from '../list/toListRequest.ts'
import { inBold, inQuotes } from '../notices.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'

/** True when the user has said yes. The focus begins on "no". */
export async function confirm(question: ConfirmOptions): Promise<boolean> {
  let isYes = false
  await ConfirmWindow.show({ defaultAction: 'no', ...question, yes: () => (isYes = true) }).closed
  return isYes
}

/** On a slow line the question comes without it. */
const WARNING_PATIENCE = 1500

const soon = <Fact,>(fact: Promise<Fact>): Promise<Fact | undefined> =>
  inTime(fact, WARNING_PATIENCE).catch(() => undefined)

/** What a question about deleting adds, where classes have some of it in a post or on the board, or a course keeps it. */
export async function warnOfUses(items: { id: string }[]): Promise<string> {
  const uses = await soon(ResourceProviderService.findUses(items))
  if (!uses) return ''
  const { audiences, readers, keepers } = uses
  const { kept, posted, presented, presentedAlone } = lang.drive.details.delete
  const watching = audiences.flatMap((name) => name ?? [])
  const name = (text: string, names: string[]) => stringFormat(text, listNames(names.map(inBold)))
  return [
    watching.length > 0 ? name(presented, watching) : audiences.length > 0 && presentedAlone,
    readers.length > 0 && name(posted, readers),
    keepers.length > 0 && name(kept, keepers.map(inQuotes)),
  ]
    .filter(Boolean)
    .join('')
}

type Edited = { id: string; name: string; sourceType?: string; items?: { id: string }[] }

/**
 * Whoever is about to change what colleagues' classes have as homework is told these classes, wherever it lies. What lies in
 * a shared folder is also changed for all its members, which is no question for whoever is `justOpening` it.
 */
export async function confirmSharedEdit(item: Edited, { justOpening = false } = {}): Promise<boolean> {
  if (UserContext.isStudent()) return true
  const { name, sourceType, items = [item] } = item
  const isThere = sourceType === SOURCE_TYPES.MICRO_COMMUNITY
  const { editShared, delete: deleting, actions } = lang.drive.details
  const { pagesLeft } = AppRouter
  const classes = (await soon(ResourceProviderService.findFollowingClasses(items))) ?? []
  // On a slow line the user may have gone elsewhere meanwhile, and has given it up.
  if (AppRouter.pagesLeft !== pagesLeft) return false
  if ((justOpening || !isThere) && classes.length === 0) return true
  const homework = stringFormat(editShared.homework, listNames(classes.map(inBold)), inQuotes(actions.copy))
  return confirm({
    title: stringFormat(editShared.panelLbl, inQuotes(name)),
    msg: [isThere && stringFormat(editShared.confirmMessage, inBold(inQuotes(name))), classes.length > 0 && homework]
      .filter(Boolean)
      .join(''),
    yesText: editShared.continueBtnLbl,
    noText: deleting.cancelBtnLbl,
    defaultAction: 'yes',
  })
}

type Shared = Pick<Folder, 'sourceType' | 'sharedCategoryId' | 'isSharedWithSchool'>

/**
 * What leaves a shared folder is lost to its other members. And who has `dragged` something may have let it fall a line too
 * early: others would have it at once.
 */
export async function mayMove(
  items: readonly Shared[],
  folder: Folder,
  { dragged }: { dragged: boolean },
): Promise<boolean> {
  const texts = lang.drive.details.move
  const isOfTeam = ({ sourceType }: Shared) => sourceType === SOURCE_TYPES.MICRO_COMMUNITY
  const staysInTeam = (item: Shared) =>
    isOfTeam(item) && isOfTeam(folder) && item.sharedCategoryId === folder.sharedCategoryId
  const isLost = items.some((item) => isOfTeam(item) && !staysInTeam(item))
  const isForTeam = isOfTeam(folder) && !items.every(staysInTeam)
  const isForSchool = folder.isSharedWithSchool && !items.every(({ isSharedWithSchool }) => isSharedWithSchool)
  const sharing = dragged && (isForTeam ? texts.sharingWithTeam : isForSchool && texts.sharingWithSchool)
  if (!sharing && !isLost) return true
  return confirm({
    title: sharing ? texts.sharing : texts.takingOut,
    msg: [sharing && stringFormat(sharing, inBold(folderName(folder))), isLost && texts.lostToTeam]
      .filter(Boolean)
      .join(' '),
    yesText: texts.moveBtn,
    noText: lang.drive.details.form.cancelBtn,
  })
}

/** On a slow line a teacher presses again, and would be asked twice, or over the lesson that opens meanwhile. */
let isAsking = false

/**
 * For which class of the user's something is presented: its id, the empty text for none, or null when the user has given
 * up. Who has no class isn't asked. The session is that class's then, and no longer the one of the lesson before.
 */
export async function askForClass(name: string): Promise<string | null> {
  if (isAsking) return null
  isAsking = true
  try {
    const classId = await chooseClass(name)
    return classId && !(await connect(classId)) ? null : classId
  } finally {
    isAsking = false
  }
}

async function chooseClass(name: string): Promise<string | null> {
  const { data: classes = [] } = await ResourceProviderService.getMyClasses()
  if (classes.length === 0) return ''
  const { actions, form } = lang.drive.details
  const running = await findRunningClass()
  const isLikely = ({ id, isLastTaught }: { id: string; isLastTaught: boolean }) =>
    running ? id === running.id : isLastTaught
  const openClass = { id: '', displayName: running?.name ?? actions.noClass }
  const likely = running?.id === '' ? openClass : classes.find(isLikely)
  const others = classes.filter((one) => one !== likely)
  // The class that is connected sees what is presented, whatever is chosen here.
  const choices = [...(likely ? [likely] : []), ...others, ...(running ? [] : [openClass])]
  const question = ask({
    title: stringFormat(actions.playWith, inQuotes(name)),
    wrapperCls: 'ov-class-question',
    answers: [{ id: 'cancel', text: form.cancelBtn }],
    defaultAnswer: likely?.id,
    body: (
      <div>
        {choices.map(({ id, displayName }) => {
          const isRunning = id === running?.id
          return (
            <div key={id} data-answer={id}>
              <button
                type="button"
                className="list-item"
                aria-current={isRunning || undefined}
                onClick={() => question.close(id)}
              >
                <span className={id || running ? 'p-icon-user-group' : 'p-icon-whiteboard'} aria-hidden />
                <bdi className="ov-cut ov-grow" title={displayName}>
                  {displayName}
                </bdi>
                {isRunning && (
                  <span className="ov-class-question__live">
                    {' '}
                    {stringFormat(lang.elementOpenClass.sessionButton.meta.connections, running.count)}
                  </span>
                )}
              </button>
            </div>
          )
        })}
        {running && <p className="ov-muted">{stringFormat(actions.classConnected, running.name)}</p>}
      </div>
    ),
  })
  const id = await question.answer
  return id === 'cancel' ? null : id
}

/** The class in whose session the teacher is; without an id these are guests. */
async function findRunningClass(): Promise<{ id: string; name: string; count: number } | undefined> {
  const [{ ClassSessionController }, { ClassSessionStore }] = await Promise.all([
    import('#presenter/session/ClassSessionController.ts'),
    import('#presenter/session/store/ClassSessionStore.ts'),
  ])
  const session = await soon(ClassSessionController.getSession())
  const { sectionId: id = '', sectionName: name = lang.classSession.classTitleFallback } = session ?? {}
  const count = ClassSessionStore.connectedUsers.length
  return id || (session && count > 0) ? { id, name, count } : undefined
}

async function connect(classId: string): Promise<boolean> {
  try {
    const { connectSession } = await import('#presenter/session/store/connectSession.ts')
    return await connectSession(classId)
  } catch (failure) {
    const { showSessionFailure } = await import('#presenter/session/sessionFailures.ts')
    showSessionFailure(failure)
    return false
  }
}

type Which = 'primary' | 'secondary' | 'third'
type RoutingOptions = Partial<Record<'title' | 'text' | `${Which}ButtonText` | `${Which}Route`, string>> & {
  beforePrimaryAction?: () => unknown
}

/** Offers up to three pages to go on with. */
export function showRoutingWindow(options: RoutingOptions): void {
  const leave = async (route?: string, before?: () => unknown) => {
    widget.closeWindow()
    widget.destroy()
    await before?.()
    if (!route) return
    await HashState.set('filter', '')
    AppRouter.navigate(route)
  }
  const widget = new CloseableConfirmationWidget({
    title: options.title,
    warningMsg: options.text,
    primaryActionButtonTxt: options.primaryButtonText,
    secondaryActionButtonTxt: options.secondaryButtonText,
    thirdActionButtonTxt: options.thirdButtonText,
    primaryActionClick: () => leave(options.primaryRoute, options.beforePrimaryAction),
    secondaryActionClick: () => leave(options.secondaryRoute),
    thirdActionClick: () => leave(options.thirdRoute),
  })
  widget.show()
}
