/*
 * Gallery samples of the parts that make up a builder's header, keyed by component name. Handlers
 * made by `log` report what a component tells its owner. Samples whose component leaves its state
 * to the owner, such as the editable title and the menu, hold that state themselves, so that they
 * respond as they would on a page.
 */
import { useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import { Button } from '../buttons/Button.tsx'
import { type CollabUser, CollabUsers } from './CollabUsers.tsx'
import { EditableTitle } from './EditableTitle.tsx'
import { BuilderHeaderActionsContainer, BuilderHeaderContainer, ElementBuilderHeader } from './ElementBuilderHeader.tsx'
import { FileTitle } from './FileTitle.tsx'
import { HeaderExit } from './HeaderExit.tsx'
import { MenuModal, MenuModalAction } from './MenuModal.tsx'
import { SaveButton } from './SaveButton.tsx'

/**
 * Five users are enough to overflow the row of faces.
 */
const USERS: CollabUser[] = [
  { id: 'a', firstName: 'Tom', lastName: 'Fischer' },
  { id: 'b', firstName: 'Hana', lastName: 'Suzuki' },
  { id: 'c', firstName: 'Priya', lastName: 'Raman' },
  { id: 'd', firstName: 'Ioana', lastName: 'Marin' },
  { id: 'e', firstName: 'Dmytro', lastName: 'Kovalenko' },
]

/**
 * Shared by three entries below, since the two containers show their effect only inside a whole
 * header.
 */
const header: Gallery[string] = ({ log }) => (
  <div className="gallery-wide">
    <ElementBuilderHeader
      wrapperCls="learner-header"
      title="Triangles check"
      leftActions={<HeaderExit onExit={log('exit')} />}
      rightActions={
        <BuilderHeaderContainer>
          <BuilderHeaderActionsContainer>
            <CollabUsers collabUsers={USERS} />
            <Button buttonType={1} text="Deliver" action={log('deliver')} />
          </BuilderHeaderActionsContainer>
        </BuilderHeaderContainer>
      }
    />
  </div>
)

const gallery: Gallery = {
  ElementBuilderHeader: header,
  BuilderHeaderContainer: header,
  BuilderHeaderActionsContainer: header,
  EditableTitle: function EditableTitleSample({ log }) {
    const [title, setTitle] = useState('Angles in a triangle')
    // `log` returns a function, so it is called at once with the text. Passing the title back
    // through `setTitle` makes the change hold; without it the component would go on comparing
    // with the old title.
    const handleChange = (text: string) => {
      log('onTitleDidChange')(text)
      setTitle(text)
    }
    // The samples are an editable title, one that is only a heading, and an editable one without a
    // title, which shows the placeholder.
    return (
      <>
        <EditableTitle title={title} canEditTitle usePlaceholderWhenEmpty onTitleDidChange={handleChange} />
        <EditableTitle title="Only to read" />
        <EditableTitle canEditTitle />
      </>
    )
  },
  // The first sample fits as three faces; the second shows two faces and "+3", with its menu
  // aligned left.
  CollabUsers: () => (
    <>
      <CollabUsers collabUsers={USERS.slice(0, 3)} />
      <CollabUsers collabUsers={USERS} alignLeft />
    </>
  ),
  // `mounted` follows the state here, so the menu closes only because `onExit` sets it back to
  // false.
  MenuModal: function MenuModalSample({ log }) {
    const [isOpen, setOpen] = useState(false)
    return (
      <>
        <Button text="Open the menu" action={() => setOpen(true)} />
        <MenuModal mounted={isOpen} onExit={() => setOpen(false)}>
          <MenuModalAction text="Save As" iconCls="p-icon-duplicate" data="copy" onClick={log('onClick')} />
          <MenuModalAction text="Print" iconCls="p-icon-print" disabled />
        </MenuModal>
      </>
    )
  },
  // The `data` object is handed to the click handler as it is, so the log shows which action was
  // chosen.
  MenuModalAction: ({ log }) => (
    <>
      <MenuModalAction text="Print" iconCls="p-icon-print" data={{ action: 'print' }} onClick={log('onClick')} />
      <MenuModalAction text="Disabled" iconCls="p-icon-print" disabled />
    </>
  ),
  // The second sample lacks `isModified` and is therefore disabled.
  SaveButton: ({ log }) => (
    <>
      <SaveButton isModified onButtonDidClick={log('onButtonDidClick')} />
      <SaveButton text="Saved" />
    </>
  ),
  FileTitle: () => <FileTitle text="Angles in a triangle" />,
}

export default gallery
