/*
 * Draws the whole page of an item bank from one `BankPage`. The manager's status comes first and
 * leads to a preloader, a failure screen or the page itself, with its header above the tree, the
 * stage and an optional preview. Two contexts hand the page's `prompt` and the manager's waiting
 * changes down to the forms inside. The components are observers, and their buttons act through
 * the page and its manager, whose changes then redraw them.
 */
import '#ui-kit/elements/builder-header/builderHeader.css'
import './bank.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { leaveBuilder } from '#builder/page/leaveBuilder.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Preloader } from '#foundation/routing/Preloader.tsx'
import { ElementBuilderHeader } from '#ui-kit/elements/builder-header/ElementBuilderHeader.tsx'
import { SaveStatus } from '#ui-kit/elements/builder-header/SaveStatus.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IntroVideo } from '#ui-kit/media/IntroVideo.tsx'
import { WaitingContext } from '../answers/WaitingChanges.ts'
import { PromptContext } from '../detail/PromptContext.ts'
import { ActivityTypeSelectionModal } from './ActivityTypeSelectionModal.tsx'
import type { BankPage } from './BankPage.ts'
import { BankStage } from './BankStage.tsx'
import { Flyouts } from './Flyouts.tsx'
import { ItemBankBuilderTree } from './ItemBankBuilderTree.tsx'
import { StudentPreviewPanel } from './StudentPreviewPanel.tsx'

interface PageProps {
  page: BankPage
}

export const BankScreen = observer(function BankScreen({ page }: PageProps) {
  const { manager } = page
  if (manager.status === 'loading') return <Preloader />
  // Catches 'denied' and whatever else isn't 'ready', so the code below can count on an opened
  // bank.
  if (manager.status !== 'ready') return <Failure page={page} />
  // The column classes follow the page: opening the preview gives 'ov-bank__columns mod-tertiary
  // mod-preview', and closing it gives 'ov-bank__columns mod-secondary'.
  return (
    <PromptContext value={page.prompt}>
      <WaitingContext value={manager.waiting}>
        <div className="assessment-builder-wrapper ov-bank ov-page-frame">
          <Header page={page} />
          <div className={clsx('ov-bank__columns', `mod-${page.column}`, page.showCollapsible && 'mod-preview')}>
            <ItemBankBuilderTree page={page} />
            <BankStage page={page} />
            {page.showCollapsible && <Preview page={page} />}
          </div>
          <Flyouts page={page} />
          {page.showActivityTypeSelection && (
            <ActivityTypeSelectionModal
              onActivityTypeSelect={({ id }) => page.addQuestion(id)}
              onCancel={() => page.set({ showActivityTypeSelection: false })}
            />
          )}
          <IntroVideo
            videoKey="item-bank"
            forceHideFunction={() => !manager.isNewItemBank}
            isStopped={Boolean(manager.entity.name)}
          />
        </div>
      </WaitingContext>
    </PromptContext>
  )
})

const Header = observer(function Header({ page }: PageProps) {
  // `isSaved` has three results: false with changes, true for an existing bank without changes,
  // and undefined for a new bank that nobody has touched, which is neither saved nor unsaved.
  const { entity, saveState, isModified, isNewItemBank } = page.manager
  const name = entity.name || lang.bank.untitled
  return (
    <ElementBuilderHeader
      wrapperCls="ov-builder-header"
      leftActions={<span className="ov-builder-header__logo p-icon-logo-orvanta" aria-hidden />}
      title={
        <>
          <h1 className="ov-bank__name ov-cut" title={name}>
            <bdi>{name}</bdi>
          </h1>
          <SaveStatus
            work={saveState === 'saving' && lang.elementBuilderHeader.saveStatus.saving}
            hasFailed={saveState === 'failed'}
            isSaved={isModified || !isNewItemBank ? !isModified : undefined}
          />
        </>
      }
      rightActions={<Button buttonType={3} text={lang.core.header.exit} action={() => leaveBuilder()} />}
    />
  )
})

/**
 * Reads `editingItem` here rather than in `BankScreen`, so that another item redraws the preview
 * and not the whole page. 'PREVIEW' toggles, so the same action that opened the preview closes it.
 */
const Preview = observer(function Preview({ page }: PageProps) {
  return (
    <StudentPreviewPanel
      entity={page.manager.editingItem}
      onExitPreview={() => page.handleToolbarActionDidClick('PREVIEW')}
    />
  )
})

/**
 * Only 'denied' has its own message. Retrying opens the same manager again, and `BankScreen`
 * replaces this view once the status changes.
 */
const Failure = observer(function Failure({ page: { manager } }: PageProps) {
  const { denied, failed, retry } = lang.assessmentBuilder.loadFailure
  return (
    <main className="empty-state vertical-center">
      <span className="p-icon-exclamation" aria-hidden />
      <h1>{lang.bank.failures.bank}</h1>
      <p role="alert">{manager.status === 'denied' ? denied : failed}</p>
      <div className="ov-row">
        <Button text={lang.core.header.exit} action={() => leaveBuilder()} />
        <Button buttonType={1} text={retry} action={() => manager.open()} />
      </div>
    </main>
  )
})
