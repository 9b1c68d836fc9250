/*
 * Draws the bar above the activity builder, with the title, the save status, the buttons and a
 * menu, and opens the properties modal when the state asks for it. It holds no state: the activity
 * and the builder's state come in as props, and every click or edit goes back out through a
 * callback. Whether the builder runs as a local app decides which actions are offered: saving
 * under another name and uploading there, delivering or playing elsewhere.
 */
import '#ui-kit/elements/builder-header/builderHeader.css'
import './header.css'
import { lang } from '#foundation/locale/lang.ts'
import { EditableTitle } from '#ui-kit/elements/builder-header/EditableTitle.tsx'
import {
  BuilderHeaderActionsContainer,
  ElementBuilderHeader,
} from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { HeaderButton } from '#ui-kit/elements/builder-header/HeaderButton.tsx'
import { SaveStatus } from '#ui-kit/elements/builder-header/SaveStatus.tsx'
import { ActionMenu } from '#ui-kit/elements/buttons/ActionMenu.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { ActivityForm } from '../page/ActivityHome.ts'
import { ActivityPropertiesModal } from './ActivityPropertiesModal.tsx'

export interface BuilderState {
  /** It has been saved at least once. */
  isStored?: boolean
  /**
   * If this or isStored is true, the status shows the opposite of isModified. With neither, as for
   * a new activity nobody has touched, it gets undefined, since neither "saved" nor "unsaved"
   * would be true. The Save button is disabled only for a stored activity without modifications,
   * so a new one can be saved at once.
   */
  isModified?: boolean
  isSaving?: boolean
  /**
   * Ends the saving text even while isSaving is still true.
   */
  isSavingSuccess?: boolean
  /**
   * Goes before saving: while it is true, the status shows the upload text whatever isSaving says.
   */
  uploading?: boolean
  /**
   * Affects just the upload entry of the menu, which exists only in the local app.
   */
  disableUpload?: boolean
  showPropertiesModal?: boolean
  /**
   * Passed on to the modal, which shows the message only while the name is blank.
   */
  showTitleErrorMessage?: boolean
}

export interface ActivityBuilderHeaderProps {
  entity: ActivityForm
  isLocalApp: boolean
  isStudent: boolean
  disableExit: boolean
  builderState: BuilderState
  /**
   * Gets the whole activity with the new name in it, trimmed and then cut to 255 characters, not
   * just the changed field.
   */
  onEntityChange: (entity: ActivityForm) => unknown
  onPreviewClick: () => unknown
  onDeliverClick: () => unknown
  onSaveClick: () => unknown
  onDesktopSaveAsClick: () => unknown
  onUploadClick: () => unknown
  onAdditionalExitClick: () => unknown
  onMenuPropertiesClick: () => unknown
  onMenuChangeActivityClick: () => unknown
  onPropertiesSubmit: (entity: ActivityForm) => unknown
  onPropertiesCancel: () => unknown
}

export function ActivityBuilderHeader(props: ActivityBuilderHeaderProps) {
  const { entity, isLocalApp, isStudent, disableExit, builderState } = props
  const { isStored, isModified, isSaving, disableUpload, showPropertiesModal, showTitleErrorMessage } = builderState
  const { menu, previewButtonLbl, deliverLbl, playButtonLbl } = lang.activityBuilder.builderHeader
  const { uploading } = lang.activity.builder.upload
  // The text while a save is running, otherwise false or undefined, which leaves the status to
  // isSaved.
  const saving = isSaving && !builderState.isSavingSuccess && lang.elementBuilderHeader.saveStatus.saving
  // Entries that don't apply stay in the list as false. Outside the local app and with
  // disableExit, that makes three entries followed by three false values, so ActionMenu must be
  // given a list that may hold them.
  const items = [
    { text: menu.propertiesButtonLabel, icon: 'p-icon-info-circle', run: props.onMenuPropertiesClick },
    { text: menu.changeActivityTypeButtonLabel, icon: 'p-icon-th-large', run: props.onMenuChangeActivityClick },
    { text: menu.saveButtonLbl, icon: 'p-icon-check', run: props.onSaveClick },
    isLocalApp && { text: menu.saveAsButtonLbl, icon: 'p-icon-duplicate', run: props.onDesktopSaveAsClick },
    isLocalApp && {
      text: menu.uploadButtonLbl,
      icon: 'p-icon-upload',
      disabled: disableUpload,
      run: props.onUploadClick,
    },
    !disableExit && { text: menu.exitBuilderLbl, icon: 'p-icon-sign-out', run: props.onAdditionalExitClick },
  ]
  // Shared by the Save and Exit buttons, whose actions are also in the menu. The const assertion
  // keeps buttonType the literal 3 instead of widening it to number.
  const quiet = { buttonType: 3, wrapperCls: 'ov-activity-header__wide' } as const
  return (
    <>
      <ElementBuilderHeader
        wrapperCls="ov-builder-header"
        leftActions={<span className="ov-builder-header__logo p-icon-logo-orvanta" aria-hidden />}
        title={
          <>
            <EditableTitle
              title={entity.name}
              placeholderTxt={lang.activity.builder.untitledActivity}
              canEditTitle
              usePlaceholderWhenEmpty
              onTitleDidChange={(name) => props.onEntityChange({ ...entity, name: name.trim().slice(0, 255) })}
            />
            <SaveStatus
              work={builderState.uploading ? uploading : saving}
              isSaved={isStored || isModified ? !isModified : undefined}
            />
          </>
        }
        rightActions={
          <BuilderHeaderActionsContainer>
            <Button
              {...quiet}
              text={menu.saveButtonLbl}
              disabled={isStored && !isModified}
              action={props.onSaveClick}
            />
            <HeaderButton
              buttonType={isLocalApp ? 1 : 2}
              text={previewButtonLbl}
              icon="p-icon-preview"
              action={props.onPreviewClick}
            />
            {!isLocalApp && (
              <HeaderButton
                buttonType={1}
                text={isStudent ? playButtonLbl : deliverLbl}
                icon={isStudent ? 'p-icon-play' : 'p-icon-send-to-device'}
                action={props.onDeliverClick}
              />
            )}
            <ActionMenu label={lang.core.header.menu} items={items} />
            {!disableExit && <Button {...quiet} text={lang.core.header.exit} action={props.onAdditionalExitClick} />}
          </BuilderHeaderActionsContainer>
        }
      />
      {showPropertiesModal && (
        <ActivityPropertiesModal
          {...{ entity, isLocalApp, showTitleErrorMessage }}
          onSubmit={props.onPropertiesSubmit}
          onCancel={props.onPropertiesCancel}
        />
      )}
    </>
  )
}
