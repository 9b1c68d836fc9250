/*
 * Edits a publisher's banner, color, logo and texts. The text and color fields take their props
 * from textOf and send changes through the section form. Banner and logo talk to the store
 * directly, since both involve requests that don't wait for Save. The banner still registers as a
 * field, so that a new or removed picture makes the section dirty.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { FileButton } from '#ui-kit/elements/buttons/FileButton.tsx'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import { ProfileBanner } from '#ui-kit/layout/ProfileBanner.tsx'
import { EditAccountConfirmModal } from '../../passwords/EditAccountConfirmModal.tsx'
import { AccountRichTextField } from '../fields/AccountRichTextField.tsx'
import { useSectionField } from '../fields/AccountSectionForm.tsx'
import { AccountColorField } from '../fields/choiceFields.tsx'
import { AccountTextField } from '../fields/textFields.tsx'
import { PublisherLogoChooser } from './PublisherLogoChooser.tsx'
import { type SectionProps, textOf, valuesOf } from './section.ts'
import { uploadBanner } from './uploadBanner.ts'

/** What a publisher's public page shows. */
export default observer(function CompanyInfoSection({ store }: SectionProps) {
  const labels = lang.user.editAccount.fieldLabels
  return (
    <>
      <BannerField store={store} />
      <AccountColorField
        {...textOf(store, 'bannerColor')}
        label={labels.bannerColorLabel}
        hint={labels.bannerColorHint}
      />
      <PublisherLogoChooser canEdit profile={store.profileClone} onChange={store.handleInputChange} />
      <div className="ov-section-form__pairs">
        <AccountTextField {...textOf(store, 'companyName')} label={labels.companyNameLabel} />
        <AccountTextField {...textOf(store, 'locationText')} label={labels.locationLabel} />
      </div>
      <AccountTextField {...textOf(store, 'slogan')} label={labels.sloganLabel} />
      <AccountTextField {...textOf(store, 'websiteUrl')} label={labels.websiteLabel} type="url" />
      <AccountRichTextField
        {...textOf(store, 'description')}
        label={labels.descriptionLabel}
        editor="publisherProfileEditor"
      />
      <AccountRichTextField
        {...textOf(store, 'otherInfo')}
        label={labels.otherInfoLabel}
        editor="publisherProfileEditor"
      />
    </>
  )
})

/** A picture is uploaded at once, and becomes the profile's with the next Save. */
const BannerField = observer(function BannerField({ store }: SectionProps) {
  // The dialog and the spinner are matters of this view alone. The picture's path is read from the
  // store.
  const { banner: texts, buttons } = lang.user.editAccount
  const [showRemoveModal, setShowRemoveModal] = useState(false)
  const [isUploading, setIsUploading] = useState(false)
  // A missing path becomes '' on both sides, so a profile without a banner doesn't look changed.
  const { value, originalValue } = valuesOf(store, (profile) => profile.bannerPath ?? '')
  // No control here reports a change by itself, so the hook's result is unused. The call is needed
  // for the dirty state, and without a problem the field always counts as valid.
  useSectionField('bannerPath', value !== originalValue)

  // The spinner stays until the upload has answered and the store knows of it. An upload that
  // yields nothing is passed on as an empty object, so the store's handler is called either way.
  const handleBannerDidSelect = async (files: FileList) => {
    setIsUploading(true)
    store.handleBannerDidUpload((await uploadBanner(files)) ?? {})
    setIsUploading(false)
  }
  // Runs only after the dialog was confirmed. The button beside the upload merely opens it.
  const handleRemoveBannerDidSelect = () => {
    store.handleBannerDidRemove()
    setShowRemoveModal(false)
  }
  // The dialog is rendered within the section's form, and React passes its events up through the
  // component tree. AccountSectionForm ignores a submit whose target is another form, so
  // confirming here can't submit the section. The remove button needs a path, so it disappears
  // with the banner.
  return (
    <>
      <ProfileBanner isPublisher bgImageUrl={value} bgColor={store.profileClone.bannerColor}>
        {isUploading && <Spinner />}
      </ProfileBanner>
      <div className="button-group">
        <FileButton text={texts.uploadBtn} onFileSelected={handleBannerDidSelect} />
        {value && (
          <Button buttonType={3} icon="p-icon-trash-o" text={texts.removeBtn} action={() => setShowRemoveModal(true)} />
        )}
      </div>
      {showRemoveModal && (
        <EditAccountConfirmModal
          titleLabel={texts.removeTitle}
          confirmPromptLabel={texts.removePrompt}
          cancelLabel={buttons.cancelBtnLabel}
          confirmLabel={texts.removeBtn}
          onModalIgnoreClick={() => setShowRemoveModal(false)}
          onModalSubmitClick={handleRemoveBannerDidSelect}
        />
      )}
    </>
  )
})
