/*
 * Renders the navigation column: a toolbar, the entry for the bank's properties, a way to end a
 * search, a question that isn't stored yet, and the list. The components read the manager's
 * observables and hold no state themselves. Presses go to `page.select`, or as named actions to
 * `handleToolbarItemDidClick`, and the changed manager makes the column render again.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import type { Question } from '../../model/Question.ts'
import { isTempId } from '../../model/tempIds.ts'
import { QuestionLine, QuestionList } from '../find/QuestionList.tsx'
import { countText } from '../texts.ts'
import type { BankPage } from './BankPage.ts'
import { ColumnToolbar, ToolbarButton } from './ColumnToolbar.tsx'
import { isQuestion } from './ItemBankManager.ts'
import { clearSearch, handleToolbarItemDidClick, type TreeAction } from './treeActions.ts'

interface PageProps {
  page: BankPage
}

/** The bank's properties and its questions, with the ways to add and to find them. */
export const ItemBankBuilderTree = observer(function ItemBankBuilderTree({ page }: PageProps) {
  // Together these decide whether the clear button stands above the list. With no hits `EmptyList`
  // offers one itself, so this one needs at least one row.
  const { activityPage, searchInProgress } = page.manager
  return (
    <nav className="ov-bank__tree" aria-label={lang.bank.questions}>
      <TreeToolbar page={page} />
      <PropertiesEntry page={page} />
      {searchInProgress && activityPage.data.length > 0 && (
        <Button
          wrapperCls="ov-bank__clear"
          icon="p-icon-times"
          text={lang.bank.clearSearch}
          action={() => clearSearch(page)}
        />
      )}
      <NewEntry page={page} />
      <QuestionList
        pages={activityPage}
        empty={<EmptyList page={page} />}
        renderRow={(question) => <BankListItem page={page} item={question} />}
      />
    </nav>
  )
})

const TreeToolbar = observer(function TreeToolbar({ page }: PageProps) {
  const { isNewItemBank: disabled, searchInProgress } = page.manager
  const { quickAdd, add } = lang.assessment.builder.tree.toolbar
  const texts = lang.bank.actions
  // Spread into the toolbar's own buttons. A bank without `objectId` isn't stored yet, so they are
  // disabled and their title gives the reason.
  const button = (action: TreeAction) => ({
    disabled,
    title: disabled ? lang.bank.saveFirst : undefined,
    onClick: () => handleToolbarItemDidClick(page, action),
  })
  return (
    <ColumnToolbar
      leftButtons={
        <>
          <ToolbarButton className="quick-add" icon="p-icon-magic" text={quickAdd} {...button('QUICK_ADD')} />
          <ToolbarButton className="add2" icon="p-icon-plus" text={add.label} {...button('ADD_NEW_QUESTION')} />
          <DropdownButton
            buttonCls="button-tertiary mod-icon"
            iconCls="p-icon-caret-down"
            tooltip={texts.moreWays}
            disabled={disabled}
            options={[
              { action: 'ADD_ITEM_FROM_BANK', text: texts.addFromBank, icon: 'p-icon-folder-open' },
              { action: 'IMPORT_RANDOM_QUESTIONS', text: texts.importRandom, icon: 'p-icon-download' },
            ]}
            onSelect={({ action }) => handleToolbarItemDidClick(page, action as TreeAction)}
          />
        </>
      }
      rightButtons={
        <ToolbarButton
          className={clsx('search', searchInProgress && 'inprogress')}
          icon="p-icon-search"
          text={lang.drive.advancedSearch.searchBtn}
          {...button('SEARCH')}
        />
      }
    />
  )
})

const PropertiesEntry = observer(function PropertiesEntry({ page }: PageProps) {
  // A search puts another `QuestionPages` in `activityPage`, so the count then belongs to the
  // search and not to the whole bank.
  const { entity, editingItem, activityPage } = page.manager
  return (
    <button
      type="button"
      className="list-item ov-bank__properties"
      aria-current={!isQuestion(editingItem) || undefined}
      onClick={() => page.select(entity)}
    >
      <span className="p-icon-gear" aria-hidden />
      <span className="ov-grow ov-cut">{lang.bank.builder.properties}</span>
      <span className="ov-bank__count ov-num">{countText(activityPage.totalElements)}</span>
    </button>
  )
})

/** A question joins the list with its first save. */
const NewEntry = observer(function NewEntry({ page }: PageProps) {
  // The temporary id decides: once a save has put the stored id on `editingItem`, this row gives
  // way to the one in the list. It stands outside the list and its keys, so it needs a tab stop of
  // its own in place of the default -1.
  const { editingItem } = page.manager
  return (
    isQuestion(editingItem) &&
    isTempId(editingItem.id) && (
      <div className="ov-bank__new">
        <BankListItem page={page} item={editingItem} tabIndex={0} />
      </div>
    )
  )
})

interface ItemProps extends PageProps {
  item: Question
  /** In the list, its keys lead to the row. */
  tabIndex?: number
}

const BankListItem = observer(function BankListItem({ page, item, tabIndex = -1 }: ItemProps) {
  // Without a holder `heldBy` stays undefined and no lock shows. The lock only informs: the row
  // can still be pressed.
  const holder = page.manager.holderOf(item.id)
  const heldBy = holder && stringFormat(lang.bank.heldBy, holder)
  // While another question is being read, the current mark stays on the old row and the spinner
  // already turns on the pressed one, because `show` sets `savedItem` only after the reading.
  return (
    <button
      type="button"
      tabIndex={tabIndex}
      className="list-item bank-list-item"
      aria-current={page.manager.savedItem.id === item.id || undefined}
      onClick={() => page.select(item)}
    >
      <QuestionLine question={item} />
      {page.manager.openingId === item.id && <span className="p-icon-spinner" aria-hidden />}
      {heldBy && <span className="p-icon-lock" role="img" aria-label={heldBy} title={heldBy} />}
    </button>
  )
})

const EmptyList = observer(function EmptyList({ page }: PageProps) {
  const { searchInProgress, savedItem, isNewItemBank } = page.manager
  const { bank, search } = lang.bank.empty
  // Comes first, since a search without hits says nothing about whether the bank itself is empty.
  if (searchInProgress) {
    return (
      <EmptyState wrapperCls="p-icon-search" {...search}>
        <Button text={lang.bank.clearSearch} action={() => clearSearch(page)} />
      </EmptyState>
    )
  }
  // An empty list can go with a new question on the stage, which `NewEntry` shows above. A word
  // about missing questions would contradict it.
  if (isQuestion(savedItem)) return null
  const description = isNewItemBank ? lang.bank.saveFirst : bank.description
  return <EmptyState wrapperCls="p-icon-question-circle" title={bank.title} description={description} />
})
