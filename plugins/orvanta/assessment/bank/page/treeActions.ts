/*
 * Carries out the toolbar actions of the bank page. handleToolbarItemDidClick saves pending
 * changes where needed, then runs the handler from ACTIONS, which sets a flag on the page or
 * builds a panel, binds its events and hands it to page.prompt. Added questions come back through
 * page.handleActivityAdded, and searches of the bank go to page.manager.search. The search choices
 * are kept on the page, because a panel is built anew each time.
 */
import { ResourceSelectDialog } from '#drive/choosers/ResourceSelectDialog.tsx'
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { plain } from '#drive/plain.ts'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { DRIVE_CONSTANTS } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { ASSESSMENT_CONSTANTS } from '../../model/ASSESSMENT_CONSTANTS.ts'
import { IMPORT_SOURCE_TYPES } from '../../model/Constants.ts'
import type { Question } from '../../model/Question.ts'
import { BankItemBrowser, QUESTION_SOURCES } from '../find/BankItemBrowser.tsx'
import { BankSearchPanel } from '../find/BankSearchPanel.tsx'
import { ImportRandomQuestionsPanel } from '../find/ImportRandomQuestionsPanel.tsx'
import { ItemBankAdvancedSearchPanel, type SearchEvent } from '../find/ItemBankAdvancedSearchPanel.tsx'
import { type ImportedRecord, readImported } from '../find/readImported.ts'
import { ItemBankQuickAddPanel } from '../quick-add/ItemBankQuickAddPanel.ts'
import { countText } from '../texts.ts'
import type { BankPage } from './BankPage.ts'

export type TreeAction = keyof typeof ASSESSMENT_CONSTANTS.TREE_ACTIONS

/**
 * The Record type demands a handler for every TreeAction, so a new action does not compile without
 * one.
 */
const ACTIONS: Record<TreeAction, (page: BankPage) => void> = {
  QUICK_ADD: showQuickAdd,
  ADD_NEW_QUESTION: (page) => page.set({ showActivityTypeSelection: true }),
  ADD_ITEM_FROM_BANK: onAddFromBank,
  IMPORT_RANDOM_QUESTIONS: onImportRandomItems,
  SEARCH: showSearch,
}

/** What is added takes the stage, so the entry that has it is saved first. */
export async function handleToolbarItemDidClick(page: BankPage, action: TreeAction): Promise<void> {
  // For SEARCH the save is not even started. For the others a falsy result drops the action, so
  // nothing opens over an entry whose save did not go through.
  if (action === 'SEARCH' || (await page.savePendingChanges())) ACTIONS[action](page)
}

export function clearSearch(page: BankPage): void {
  // Forgotten here so that the next search panel does not get them back.
  page.searchChoices = undefined
  void page.manager.search()
}

function showQuickAdd(page: BankPage): void {
  const panel = new ItemBankQuickAddPanel({ currentNode: { objectId: page.manager.entity.objectId } })
  // SAVE brings one question and can come several times, as the panel stays open;
  // handleActivityAdded takes a list, hence the brackets.
  panel.bind(panel.EVENTS.SAVE, ({ data }: { data: Question }) => page.handleActivityAdded([data]))
  page.prompt(panel)
}

function showSearch(page: BankPage): void {
  const { entity, searchInProgress } = page.manager
  const panel = new BankSearchPanel({ bankId: entity.objectId, searchInProgress })
  // Choices are put back only while their search is still in progress.
  if (searchInProgress && page.searchChoices) panel.choices = page.searchChoices
  panel.bind(panel.EVENTS.START_ITEM_BANK_ADVANCED_SEARCH, (search: SearchEvent) => {
    // Clearing arrives through the same event as searching, so it is told apart before anything is
    // stored as choices.
    if (search.clearSearch) return clearSearch(page)
    // The panel received this flag as a plain value when it was built, so it has to be updated by
    // hand.
    panel.searchInProgress = true
    page.searchChoices = panel.choices
    void page.manager.search(search)
    // There the panel covers what it has found.
    if (panel.pageResolution === BaseComponent.RESOLUTION.SMALL) panel.close()
  })
  page.prompt(panel)
}

function onAddFromBank(page: BankPage): void {
  const browser = new BankItemBrowser({ activityBankId: page.manager.entity.objectId, ...withoutOwnBank(page) })
  browser.bind(browser.EVENTS.SELECTED, ({ items }: { items: Question[] }) => page.handleActivityAdded(items))
  browser.bind(browser.EVENTS.SHOW_DETAIL, ({ panel }: { panel: LegacyView }) => page.prompt(panel))
  browser.bind(browser.EVENTS.SHOW_ADVANCED_SEARCH, (start: { value?: string; sourceType?: string }) => {
    const panel = new ItemBankAdvancedSearchPanel({ query: start.value, provider: start.sourceType })
    panel.bind(panel.EVENTS.START_ITEM_BANK_ADVANCED_SEARCH, (search: SearchEvent) => {
      // The criteria go back to the browser that asked for them, not to page.manager, so the
      // search of the open bank is left alone.
      browser.search(search)
      panel.close()
    })
    page.prompt(panel)
  })
  page.prompt(browser)
}

function onImportRandomItems(page: BankPage): void {
  const panel = new ImportRandomQuestionsPanel({ activityBankId: page.manager.entity.objectId })
  panel.bind(panel.EVENTS.SHOW_RESOURCE_BROWSER, () => onImportFromResource(page, panel))
  // Both data and activities may be missing, which adds an empty list. The records are turned into
  // questions first.
  panel.bind(panel.EVENTS.ITEMS_IMPORTED, ({ data }: { data?: { activities?: ImportedRecord[] } }) =>
    page.handleActivityAdded((data?.activities ?? []).map(readImported)),
  )
  page.prompt(panel)
}

function onImportFromResource(page: BankPage, panel: ImportRandomQuestionsPanel): void {
  // Typed as string[] so that includes accepts any objectType. The same types are taken out of the
  // folder types below, so none of them counts as both a source and a folder.
  const sources: string[] = Object.values(IMPORT_SOURCE_TYPES)
  const dialog = new ResourceSelectDialog({
    ...withoutOwnBank(page),
    title: lang.assessment.itemBank.importRandomBrowser.title,
    providerFilters: QUESTION_SOURCES,
    contentFilters: [...sources, 'CATEGORY'],
    useContentFilters: true,
    selectableFilters: sources,
    accessibleFolderTypes: DRIVE_CONSTANTS.FOLDER_OBJECT_TYPES.filter((type) => !sources.includes(type)),
    disableUnsupportedTypes: true,
    includeNonLbaLesson: false,
    isResourceOnlySelection: true,
    _processResourceNode(node: ListedItem) {
      if (!sources.includes(node.objectType)) return node
      // A missing count is taken as 0. A source with 0 questions is marked 'disabled', one with 12
      // gets '' and the text of countText(12); the node itself is changed, not a copy.
      const count = Number(node.activityCount ?? 0)
      return Object.assign(node, { disabledFlag: count ? '' : 'disabled', activityCountDisplay: countText(count) })
    },
  })
  dialog.bind(dialog.EVENTS.RESOURCE_SELECT, ({ item }: { item?: ListedItem }) =>
    panel.attachQuestionSource(plain(item)),
  )
  page.prompt(dialog)
}

/**
 * Shared by both choosers. For an open bank with the id 'b1' the filters are ['b1'], compared by
 * objectId.
 */
function withoutOwnBank({ manager }: BankPage) {
  return { itemFilterProperty: 'objectId', itemFilters: [manager.entity.objectId] }
}
