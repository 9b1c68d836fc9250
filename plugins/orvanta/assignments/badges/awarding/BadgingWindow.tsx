/*
 * Draws the awarding window and mounts it in a React root of its own. The mounting function
 * creates the one BadgingStore that all the components here share, and returns it so that the
 * caller can open and close the window from outside. Presses in the toolbar, the class row and the
 * recipient tiles go to the store, and the observer components redraw from what it then holds. The
 * badge panel appears beside the recipients while the store says so.
 */
import '../badge-pages.css'
import './awarding.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { createRoot } from 'react-dom/client'
import { CLASS_PAGE_CONSTANTS } from '#classes/class-page/shell/CLASS_PAGE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { ModuleContainer as TwoPaneModuleLayout } from '#ui-kit/layout/ModuleContainer.tsx'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'
import { PaneSlot } from '../PaneSlot.ts'
import { BadgingPanel } from './BadgingPanel.tsx'
import { type BadgingClass, BadgingStore, type WindowAction } from './BadgingStore.ts'
import { BadgingGroupList, StudentBadgeList } from './recipientLists.tsx'

const { ACTIONS } = CLASS_PAGE_CONSTANTS

interface StoreProps {
  store: BadgingStore
}

/** Puts the window, still closed, at the end of the page, apart from whatever is shown there. */
export function mountBadgingWindow(onBadgeDidAssign?: () => unknown) {
  // The store lives as long as the mounted window, not just while it is open, so selections and
  // undo history outlast a closing.
  const store = new BadgingStore(onBadgeDidAssign)
  const container = Object.assign(document.createElement('div'), { className: 'assign-badge-window' })
  document.body.append(container)
  const root = createRoot(container)
  root.render(<BadgingWindow store={store} />)
  // The root ends first, so that React can run its cleanups while the container is still in the
  // page. Neither the root nor the store should be used afterwards.
  const unmount = () => {
    root.unmount()
    container.remove()
  }
  return { store, unmount }
}

/** A class's students or groups, and beside them the badges that they can be given. */
export const BadgingWindow = observer(function BadgingWindow({ store }: StoreProps) {
  const { title, buttonLabels } = lang.badge.assigning
  const { PRIMARY, SECONDARY } = TwoPaneModuleLayout.LAYOUT
  const close = () => store.handleWindowAction(ACTIONS.CLOSE)
  // While the badge panel shows, inert takes the recipients out of reach of pointer and keyboard,
  // so the selection can't change under an award. A click on the layout's overlay hides just the
  // panel, whereas the modal's exit and the close button shut the whole window.
  return (
    <OVAriaModal active={store.isOpen} titleText={title} wrapperCls="badging-window" onExit={close}>
      <TwoPaneModuleLayout
        hasPreview
        wrapperCls="ov-badge-module"
        handlePrimaryColOverlayDidClick={() => store.set({ badgePanelVisible: false })}
      >
        <PaneSlot layoutRole={PRIMARY}>
          <div className="badging-container full-window" inert={store.badgePanelVisible}>
            <header>
              <h2>{title}</h2>
              <Button buttonType={3} icon="p-icon-times" text={buttonLabels.closeLbl} action={close} />
            </header>
            <BadgingToolbar store={store} />
            <BadgingClasses store={store} />
            <div className="ov-badging__body">
              <Recipients store={store} />
            </div>
          </div>
        </PaneSlot>
        {store.badgePanelVisible && (
          <PaneSlot layoutRole={SECONDARY}>
            <BadgingPanel store={store} />
          </PaneSlot>
        )}
      </TwoPaneModuleLayout>
    </OVAriaModal>
  )
})

const BadgingToolbar = observer(function BadgingToolbar({ store }: StoreProps) {
  const texts = lang.badge.assigning.buttonLabels
  const { isGroupPage, studentsBadgeData: students, selectedClassValue } = store
  // Without a selected class every tool is disabled, whatever its own condition says. An undefined
  // isPressed leaves aria-pressed out, so that undo and the choice of a badge aren't announced as
  // toggles. In the same way data-repeats stands on the undo button alone.
  const tool = (action: WindowAction, icon: string, text: string, isEnabled: boolean, isPressed?: boolean) => (
    <button
      type="button"
      className={clsx(
        'ov-button',
        action === ACTIONS.SELECT_BADGE ? 'button-primary' : 'button-tertiary',
        `p-icon-${icon}`,
      )}
      aria-pressed={isPressed}
      disabled={!selectedClassValue || !isEnabled}
      data-repeats={action === ACTIONS.UNDO || undefined}
      onClick={() => store.handleWindowAction(action)}
    >
      {text}
    </button>
  )
  // Multiselect depends on what the current page lists: a class with students but no groups has it
  // enabled on the students' page and disabled on the groups' page.
  const listed = isGroupPage ? store.groups : students
  // The store's own select-all step tests the same getter, so the label matches what a press will
  // do.
  const allText = store.areAllSelected ? texts.unselectAllLbl : texts.selectAllLbl
  // Selecting all is offered on the students' page only, because it fills the selection with
  // student ids, which match no group tile. The badge button needs at least one chosen student, so
  // a selected group without members doesn't enable it.
  return (
    <div className="ov-toolbar horizontal ov-badge-toolbar">
      <div>
        {tool(ACTIONS.TAB_INDIVIDUAL, 'person', texts.studentsTabLbl, true, !isGroupPage)}
        {tool(ACTIONS.TAB_GROUPS, 'user-group', texts.groupsTabLbl, true, isGroupPage)}
      </div>
      <div>
        {tool(
          ACTIONS.TOGGLE_MULTISELECT,
          'check-circle',
          texts.toggleMultiSelectLbl,
          listed.length > 0,
          store.multiselect,
        )}
        {!isGroupPage && tool(ACTIONS.SELECT_ALL, 'list-ul', allText, students.length > 0)}
      </div>
      <div>
        {tool(ACTIONS.UNDO, 'undo', texts.undoLbl, store.assignHistory.length > 0)}
        {tool(ACTIONS.SELECT_BADGE, 'trophy', texts.selectBadgeLbl, store.selectedStudents.length > 0)}
      </div>
    </div>
  )
})

/** The row of a teacher with many classes scrolls. */
const showWhole = (button: HTMLElement | null) => button?.scrollIntoView({ block: 'nearest', inline: 'nearest' })

/** A row of classes that can be folded away, or on a phone a list that drops down. */
const BadgingClasses = observer(function BadgingClasses({ store }: StoreProps) {
  const { classesLbl } = lang.badge.assigning
  const { classesList, selectedClassValue, drawerOpen } = store
  // Also the case before the first read has ended, as the store starts with an empty list.
  if (classesList.length === 0) return null
  // Both forms are rendered from the same store, so they agree on the chosen class. Folding the
  // row leaves the selected class in view and hides the others. React calls the ref when a button
  // becomes the selected one, and with null when it stops being so. The ref is a constant
  // function, since a new one at each render would scroll each time.
  return (
    <>
      <DropdownList
        className="badging-classes-dropdown"
        aria-label={classesLbl}
        placeholder={lang.badge.components.classesDropDown.defaultSelection}
        data={classesList}
        textField="displayName"
        valueField="id"
        value={selectedClassValue}
        onChange={(chosen) => store.selectClass((chosen as BadgingClass).id)}
      />
      <div className={clsx('badging-classes-container', drawerOpen ? 'open' : 'closed')}>
        <button
          type="button"
          className={clsx('ov-button button-tertiary', drawerOpen ? 'p-icon-caret-down' : 'p-icon-caret-right')}
          aria-expanded={drawerOpen}
          onClick={() => store.set({ drawerOpen: !drawerOpen })}
        >
          {classesLbl}
        </button>
        {classesList
          .filter(({ id }) => drawerOpen || id === selectedClassValue)
          .map(({ id, displayName }) => (
            <button
              key={id}
              ref={id === selectedClassValue ? showWhole : undefined}
              type="button"
              className="ov-button button-secondary"
              aria-pressed={id === selectedClassValue}
              onClick={() => store.selectClass(id)}
            >
              <bdi>{displayName}</bdi>
            </button>
          ))}
      </div>
    </>
  )
})

const Recipients = observer(function Recipients({ store }: StoreProps) {
  // A failure comes before everything else, even if older data is still held. The retry names no
  // preferred class, so the selected one is read again if it is still listed, or else the first.
  if (store.failure) return <ListFailure failure={store.failure} onRetry={() => store.load()} />
  // True at the start and whenever another class is entered. The reload after an award doesn't set
  // it, so the tiles stay and just their totals change.
  if (store.isLoading) return <Spinner />
  return store.isGroupPage ? <BadgingGroupList store={store} /> : <StudentBadgeList store={store} />
})
