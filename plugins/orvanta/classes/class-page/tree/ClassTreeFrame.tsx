/*
 * Lays out the content of the class tree: the fixed nodes, a bar with buttons for another class,
 * the classes themselves and, for those who may join one, the entry for a code. It holds no state
 * of its own but reads the view's and hands every action back to it, except for the way to the
 * roster page. The parts are observers, so that they are drawn again when observable state they
 * have read changes.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { SEPARATOR } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { TreeNodes } from '#ui-kit/legacy/lists/TreeNodes.tsx'
import { mayCreateClass, mayJoinClass } from '../shell/classRules.ts'
import { ClassCodeEntry } from './ClassCodeEntry.tsx'
import type { ClassTreeView, Node } from './ClassTreeView.tsx'

/** The fixed nodes, and below them the classes with the ways to get another one. */
export const ClassTreeFrame = observer(function ClassTreeFrame({ view }: { view: ClassTreeView }) {
  const nodes = view.source.items as Node[]
  // Only classes have a classId at the top level. The fixed nodes lack it, which is what parts the
  // two trees.
  const classes = nodes.filter(({ classId }) => classId)
  const texts = lang.class.tree
  // Each group is a tree of its own, with its own label and its own tab stop. A group without
  // nodes draws nothing, so that no empty tree is announced.
  const renderTree = (label: string, items: Node[]) =>
    items.length > 0 && (
      <div role="tree" className="ov-tree" aria-label={label}>
        <TreeNodes view={view} items={items} level={1} tabStop={view.findTabStop(items)} />
      </div>
    )
  // Asked before _loaded, or a failed first load could end in the empty return below, with no way
  // to retry. The view takes hasFailed back as soon as it reads the top level again.
  if (view.hasFailed) return <ListFailure onRetry={() => void view.reload()} />
  if (!view.source._loaded) return null
  return (
    <>
      {renderTree(
        texts.label,
        nodes.filter(({ classId }) => !classId),
      )}
      <div className="ov-class-tree__bar">
        <h2 className="ov-class-label">{texts.classes}</h2>
        {mayCreateClass() && <NewClassButton view={view} />}
        {mayJoinClass() && <JoinMenu onEnrollClick={() => view.focusCodeEntry()} />}
      </div>
      {renderTree(texts.classes, classes)}
      {mayJoinClass() && <ClassCodeEntry classes={classes} onDidEnroll={(folder) => view.addClass(folder)} />}
    </>
  )
})

const NewClassButton = observer(function NewClassButton({ view }: { view: ClassTreeView }) {
  const { addClassButton, importGoogleClassroom } = lang.class.tree.teacher
  const { CLASS_EDIT, IMPORT_GOOGLE_CLASSROOM } = view.EVENTS
  // All three have to hold: the view's flag, lists that students fill, and no SIS. Otherwise there
  // is only one way to make a class, and a plain button does instead of a menu.
  const canImport = view.googleClassroomEnabled && AppConfig.isStudentRosterEnabled() && !AppConfig.isSISEnabled()
  if (!canImport)
    return <Button buttonType={3} icon="p-icon-plus" tooltip={addClassButton} action={() => view.raise(CLASS_EDIT)} />
  // The ids of the options are the names of the view's events, so that onSelect can raise them as
  // they are. A new option needs such an id too. raise first asks whether the page may be left.
  return (
    <DropdownButton
      buttonCls="button-tertiary"
      iconCls="p-icon-plus"
      tooltip={addClassButton}
      options={[
        { id: CLASS_EDIT, text: addClassButton, icon: 'p-icon-plus' },
        { text: SEPARATOR },
        { id: IMPORT_GOOGLE_CLASSROOM, text: importGoogleClassroom, icon: 'p-icon-download' },
      ]}
      onSelect={({ id = '' }) => view.raise(id)}
    />
  )
})

/**
 * Enrolling opens nothing new: it puts the focus into the code entry below the classes, which is
 * there under the same condition as this menu. Any id other than 'buttonJoin' counts as enrolling,
 * so a third option would need a branch of its own.
 */
function JoinMenu({ onEnrollClick }: { onEnrollClick: () => void }) {
  const { joinMenu, enroll, join } = lang.class.student
  return (
    <DropdownButton
      buttonCls="button-tertiary"
      iconCls="p-icon-plus"
      tooltip={joinMenu}
      options={[
        { id: 'buttonEnroll', text: enroll, icon: 'p-icon-mortar-board' },
        { id: 'buttonJoin', text: join, icon: 'p-icon-sign-in' },
      ]}
      // The closing menu first gives the focus back to its button.
      onSelect={({ id }) =>
        id === 'buttonJoin' ? AppRouter.navigate('/roster') : requestAnimationFrame(onEnrollClick)
      }
    />
  )
}
