/*
 * Draws one group of the grouping editor: its name field, its buttons and its students. The
 * groups, the selection and the students being dragged belong to the editor, and every change is
 * made by calling it; the card itself keeps only whether a drag is over it. Students get in by
 * dropping them anywhere on the card, or by selecting them and pressing the add button.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type DragEvent, useEffect, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { DraftGroup } from './groupChanges.ts'
import type { StudentGroupingEditor } from './StudentGroupingEditor.tsx'
import { StudentRows } from './StudentRows.tsx'

interface GroupCardProps {
  editor: StudentGroupingEditor
  group: DraftGroup
  /**
   * Used in the label of the name field, which so stays distinct from those of other groups
   * whatever the names are.
   */
  number: number
}

/** One group in the editor. All of it takes dropped students. */
export const GroupCard = observer(function GroupCard({ editor, group, number }: GroupCardProps) {
  const texts = lang.class.grouping
  const [isOver, setOver] = useState(false)
  const nameField = useRef<HTMLInputElement>(null)
  // A group without an id counts as new.
  const isNew = !group.id
  useEffect(() => {
    // Puts the cursor in the name of a new group and selects the text, so that typing replaces it.
    // Groups that have an id do not take the focus when they appear.
    if (!isNew) return
    nameField.current?.focus()
    nameField.current?.select()
  }, [isNew])

  const { dragged, selection } = editor
  const handleDragOver = (event: DragEvent) => {
    // The editor is asked anew at each event. Without students being dragged, for example when a
    // file is pulled over the page, the card does not offer itself as a target.
    if (!editor.dragged) return
    // Browsers refuse a drop unless the default of the drag events is prevented.
    event.preventDefault()
    // Set again with each dragover, which repeats while the pointer is over the card. That
    // restores the highlight after a dragleave that came merely from moving between elements
    // inside the card.
    setOver(true)
  }
  const handleDrop = (event: DragEvent) => {
    if (!editor.dragged) return
    event.preventDefault()
    // A drop is not followed by a dragleave, so the highlight has to be cleared here.
    setOver(false)
    editor.addItemsToGroup(editor.dragged, group)
  }
  return (
    <section
      className={clsx('ov-card ov-stack mod-tight ov-student-group', dragged && ['add-overlay', isOver && 'mod-over'])}
      aria-label={group.name}
      onDragEnter={handleDragOver}
      onDragOver={handleDragOver}
      onDragLeave={() => setOver(false)}
      onDrop={handleDrop}
    >
      <header className="ov-class-line">
        <input
          ref={nameField}
          className="form-control group-name-textbox"
          dir="auto"
          maxLength={255}
          aria-label={stringFormat(texts.groupNameLabel, number)}
          placeholder={texts.newGroupName}
          value={group.name}
          onChange={({ target }) => editor.renameGroup(group, target.value)}
        />
        <Button
          icon="p-icon-plus"
          wrapperCls="add"
          tooltip={stringFormat(texts.addSelected, group.name)}
          disabled={selection.length === 0}
          action={() => editor.addItemsToGroup(selection, group)}
        />
        <Button
          buttonType={3}
          icon="p-icon-trash-o"
          tooltip={stringFormat(texts.removeGroup, group.name)}
          action={() => editor.removeGroup(group)}
        />
      </header>
      <StudentRows
        label={group.name}
        students={group.students}
        selected={editor.selectedMembers}
        onSelect={(students) => editor.selectMembers(students)}
        onDrag={(students) => editor.toggleOverlays(Boolean(students), students)}
        onRemove={(student) => editor.removeItemsFromGroups([student])}
      />
      {group.students.length === 0 && <p className="ov-class-note">{texts.dropHere}</p>}
    </section>
  )
})
