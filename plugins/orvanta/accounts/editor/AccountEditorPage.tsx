/*
 * Draws the account editor from one store and keeps no profile data itself. Until a profile has
 * been read it shows a spinner, or a failure with a retry. After that a click in the tree goes to
 * the store, which may first ask about unsaved edits; once the store has moved, its tree and
 * selected section change and the observer draws the panel anew. The only state held here is
 * whether the tree is open.
 */
import './editor.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import type { AccountEditorStore } from './AccountEditorStore.ts'
import { AccountSectionPanel } from './AccountSectionPanel.tsx'
import { findPlace } from './sectionTree.ts'
import { AccountSectionTree } from './tree/AccountSectionTree.tsx'

/** The tree of sections, the chosen one, and the way to the public page. */
export const AccountEditorPage = observer(function AccountEditorPage({ store }: { store: AccountEditorStore }) {
  // On a phone the tree lies behind a button.
  const [isTreeOpen, setIsTreeOpen] = useState(false)
  const texts = lang.user.editAccount
  // The test is for a missing profile, not for a failed load: when a later read fails, the old
  // profile is still there and the editor stays on screen with its edits.
  if (!store.profile) {
    return (
      <div className="edit-account-module-wrapper">
        {store.hasLoadFailed ? (
          <ListFailure title={texts.loadFailed} onRetry={store.updateProfileFromDB} />
        ) : (
          <LoadingSpinner />
        )}
      </div>
    )
  }
  const { treeData, selectedSection: section } = store
  // A publisher gets no preview beside the personal information, even though that section asks for
  // one.
  const hasPreview = section.showProfilePreview && !(store.userIsPublisher && section.id === 'EditSectionMyInformation')
  return (
    <div className="edit-account-module-wrapper ov-account-editor">
      <h1>{lang.core.userDropdown.editProfile}</h1>
      <nav
        className={clsx('ov-card ov-account-editor__sections', isTreeOpen && 'mod-open')}
        aria-label={texts.sectionsLabel}
      >
        <button
          type="button"
          className="list-item"
          aria-expanded={isTreeOpen}
          onClick={() => setIsTreeOpen(!isTreeOpen)}
        >
          <span className="p-icon-navicon" aria-hidden="true" />
          {texts.sectionsLabel}
        </button>
        <AccountSectionTree
          treeData={treeData}
          currentSection={findPlace(treeData, section.id)}
          onSectionClick={(node) => {
            // A node with children is a group, so the tree stays open for a choice inside it.
            if (!node.children) setIsTreeOpen(false)
            void store.handleSectionClick(node)
          }}
        />
      </nav>
      <AccountSectionPanel store={store} />
      {hasPreview && <ProfilePreview />}
    </div>
  )
})

/**
 * The text is shown in each case, the button to the public profile only where the cloud is
 * enabled.
 */
function ProfilePreview() {
  const { title, body, button } = lang.user.editAccount.profilePreviewSection
  return (
    <aside className="ov-card ov-account-editor__preview">
      <h2>{title}</h2>
      <p className="ov-muted">{body}</p>
      {AppConfig.isCloudEnabled() && (
        <Button icon="p-icon-eye" text={button} action={() => AppRouter.navigate(ROUTES.PUBLIC_PROFILE)} />
      )}
    </aside>
  )
}
