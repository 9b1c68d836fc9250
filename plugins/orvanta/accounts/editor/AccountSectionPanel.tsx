/*
 * Puts the selected section into a form and ties that form to the store. The section's id picks
 * the component; its fields report values, validity and dirtiness to the form, whose callbacks are
 * the store's own methods. A submit runs the store's save and then moves the focus to a faulty
 * field. The form's key is made of the id and the store's `round`, so a new section or a cancel
 * builds the form and its fields from scratch.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type ComponentType, Suspense, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import type { AccountEditorStore } from './AccountEditorStore.ts'
import { AccountSectionForm } from './fields/AccountSectionForm.tsx'
import { ChangePasswordSection } from './sections/ChangePasswordSection.tsx'
import { CompanyAvatarSection } from './sections/CompanyAvatarSection.tsx'
import { ConnectCodeSection } from './sections/ConnectCodeSection.tsx'
import { MyInformationSection } from './sections/MyInformationSection.tsx'
import { NotificationsSection } from './sections/NotificationsSection.tsx'
import { SchoolClassroomSection } from './sections/SchoolClassroomSection.tsx'
import { SchoolsSection } from './sections/SchoolsSection.tsx'
import type { SectionProps } from './sections/section.ts'
import { VendorAccountSection } from './sections/VendorAccountSection.tsx'
import type { SectionKey } from './sectionTree.ts'
import { PayoutInformationPanel } from './selling/PayoutInformationPanel.tsx'
import { PublishedItemsList } from './selling/PublishedItemsList.tsx'
import { PurchaseHistory } from './selling/PurchaseHistory.tsx'

/**
 * The record type demands a component for each section key, so a key added to the tree doesn't
 * compile until it has one here. The lazy ones load on first display, under the panel's
 * `Suspense`.
 */
const SECTIONS: Record<SectionKey, ComponentType<SectionProps>> = {
  EditSectionMyInformation: MyInformationSection,
  EditSectionSchoolClassroom: SchoolClassroomSection,
  EditSectionSchools: SchoolsSection,
  EditSectionChangePassword: ChangePasswordSection,
  EditSectionNotifications: NotificationsSection,
  EditSectionConnectCode: ConnectCodeSection,
  PurchaseHistoryView: PurchaseHistory,
  PublishedItemsView: PublishedItemsList,
  EditVendorAccount: VendorAccountSection,
  // These two bring a calendar and a text editor.
  ViewSalesAndEarnings: lazyPart(() => import('./selling/SalesAndEarningsView.tsx')),
  EditSectionCompanyInfo: lazyPart(() => import('./sections/CompanyInfoSection.tsx')),
  PayoutInformation: PayoutInformationPanel,
  EditSectionCompanyAvatar: CompanyAvatarSection,
}

/** The chosen section under its title, with Save and Cancel where it has something to save. */
export const AccountSectionPanel = observer(function AccountSectionPanel({ store }: { store: AccountEditorStore }) {
  // A section without action buttons gets no footer, so it has to store its changes by itself or
  // have none.
  const { id, text, className, displayActionButtons } = store.selectedSection
  const { saveBtnLabel, cancelBtnLabel } = lang.user.editAccount.buttons
  // Limits the search for a faulty field to this panel, so one elsewhere on the page isn't
  // focused.
  const panel = useRef<HTMLElement>(null)
  const Section = SECTIONS[id]
  const handleSave = async () => {
    // The result isn't needed: the store has told of a failed request, and an invalid form has
    // switched on the messages. The frame that follows gives React time to draw the invalid marks;
    // without one, no focus moves.
    await store.handleSaveClick()
    // The field at fault may lie far from the button.
    requestAnimationFrame(() => panel.current?.querySelector<HTMLElement>('[aria-invalid=true]')?.focus())
  }
  return (
    <section ref={panel} className={clsx('ov-card ov-account-editor__panel', className)} aria-label={text}>
      <h2>{text}</h2>
      <AccountSectionForm
        key={`${id} ${store.round}`}
        showValidationMsgs={store.showValidationMsgs}
        validationReport={store.validationReport}
        dirtyReport={store.dirtyReport}
        onInputChange={store.handleInputChange}
        onSubmit={handleSave}
      >
        <Suspense fallback={<Spinner />}>
          <Section store={store} />
        </Suspense>
        {displayActionButtons && (
          <footer className="button-group ov-account-editor__actions">
            <Button buttonType={3} text={cancelBtnLabel} disabled={!store.formDirty} action={store.handleCancelClick} />
            <Button
              buttonType={1}
              type="submit"
              icon="p-icon-save"
              text={saveBtnLabel}
              disabled={!store.formDirty}
              isLoading={store.isSaving}
            />
          </footer>
        )}
      </AccountSectionForm>
    </section>
  )
})
