/*
 * Shows a toolbar and a form for the item being edited, which is either a question or the bank
 * itself. Both read the item from the manager. The toolbar sends its actions through the page,
 * while the form gives its edits straight to `manager.edit`.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useMemo, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { isTempId } from '../../model/tempIds.ts'
import { ItemDetailPanel } from '../detail/ItemDetailPanel.tsx'
import { PanelCollapseState } from '../older/PanelCollapseState.ts'
import type { BankPage } from './BankPage.ts'
import { ColumnToolbar, ToolbarButton } from './ColumnToolbar.tsx'
import { isQuestion } from './ItemBankManager.ts'
import { ItemBankPropertiesPanel } from './ItemBankPropertiesPanel.tsx'

interface PageProps {
  page: BankPage
}

/** Edits what the tree has chosen. */
export const BankStage = observer(function BankStage({ page }: PageProps) {
  // A new count in `openings` makes React build the form anew, so that scroll position and inner
  // state don't pass from one opening to the next.
  return (
    <main className="ov-bank__stage">
      <StageToolbar page={page} />
      <StageForm key={page.manager.openings} page={page} />
    </main>
  )
})

const StageToolbar = observer(function StageToolbar({ page }: PageProps) {
  const { editingItem, isModified, isStale, saveState } = page.manager
  const texts = lang.bank.actions
  // Makes a click handler for an action. Its type comes from the page's method, so an unknown
  // action doesn't compile.
  const act = (action: Parameters<BankPage['handleToolbarActionDidClick']>[0]) => () =>
    page.handleToolbarActionDidClick(action)
  const isBank = !isQuestion(editingItem)
  // The bank itself can be neither copied nor deleted here, and a stale question can still be
  // copied. Saving is also open to an unchanged item as long as its id is temporary.
  return (
    <ColumnToolbar
      columnNavigation
      onColumnNavigationClick={() => page.set({ column: 'primary' })}
      leftButtons={
        <>
          <ToolbarButton icon="p-icon-duplicate" text={texts.copy} disabled={isBank} onClick={act('COPY')} />
          <ToolbarButton
            icon="p-icon-trash-o"
            text={texts.delete}
            disabled={isBank || isStale}
            onClick={act('DELETE')}
          />
          <ToolbarButton
            icon="p-icon-preview"
            text={texts.preview}
            aria-pressed={page.showCollapsible}
            onClick={act('PREVIEW')}
          />
        </>
      }
      rightButtons={
        <Button
          buttonType={1}
          text={texts.save}
          isLoading={saveState === 'saving'}
          disabled={!isModified && !isTempId(editingItem.id)}
          action={act('SAVE')}
        />
      }
    />
  )
})

const StageForm = observer(function StageForm({ page: { manager } }: PageProps) {
  // `edit` is called without its manager, so it must not depend on `this`.
  const { editingItem, invalidOptions, isStale, edit } = manager
  const holder = manager.holderOf(editingItem.id)
  // Locks a stale item through a copy, which leaves the manager's own object alone. The memo keeps
  // that copy the same between renders.
  const item = useMemo(() => (isStale ? { ...editingItem, isProtected: true } : editingItem), [editingItem, isStale])
  const scroller = useRef<HTMLDivElement>(null)

  useEffect(() => {
    if (invalidOptions.length === 0) return
    // Opens the answers first, since an error in a closed section could not be scrolled to. The
    // next frame leaves time for the section to be drawn.
    PanelCollapseState.setItemState('answerOps', true)
    const show = () => scroller.current?.querySelector('.help-block.error')?.scrollIntoView({ block: 'center' })
    const frame = requestAnimationFrame(show)
    return () => cancelAnimationFrame(frame)
  }, [invalidOptions])

  // The holder's name goes before the general notice. A stale item is excluded because its
  // `isProtected` was set above and says nothing about the question.
  return (
    <div ref={scroller} className="ov-bank__forms">
      {(holder || (!isStale && item.isProtected)) && (
        <p className="alert" role="status">
          <span className="p-icon-lock" aria-hidden />
          {holder ? stringFormat(lang.bank.heldBy, holder) : lang.bank.isProtected}
        </p>
      )}
      {isQuestion(item) ? (
        <ItemDetailPanel item={item} invalidOptions={invalidOptions} onEdit={edit} />
      ) : (
        <ItemBankPropertiesPanel
          item={item}
          valid={invalidOptions.length === 0}
          isNewItemBank={manager.isNewItemBank}
          onEdit={edit}
        />
      )}
    </div>
  )
})
