/*
 * Gathers the words and filters for a question search and sends them out as one event; it neither
 * runs the search nor closes itself afterwards. The fields read from the single choices object and
 * write back through change, and _onAdvancedSearchClick turns that object into the query and
 * filter. The place to search can be chosen unless bankId holds the panel to one bank. Subclasses
 * can add buttons through _moreActions.
 */
import type { ReactNode } from 'react'
import { StandardsField, TagsField } from '#drive/details/propertyFields.tsx'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { ProviderDropdown, searchPickers } from '#drive/search/searchPickers.tsx'
import type { Standard } from '#drive/services/DriveResource.ts'
import { getProviderIdForSourceType } from '#drive/services/providerRegistry.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Switch } from '#question-types/registry/builder/headerItems.tsx'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { olderPickers } from '#ui-kit/legacy/pickers/olderPickers.ts'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { NO_PASSAGE, PassageDropdown } from '../detail/pickers.tsx'
import type { QuestionSearch } from '../services/QuestionPages.ts'
import { passageTexts } from '../texts.ts'
import { type ChosenBank, ItemBankMultiselect } from './ItemBankMultiselect.tsx'

/**
 * The state of the form, not what is sent: banks and standards are whole objects here and become
 * ids on submitting.
 */
export interface SearchChoices {
  query: string
  sourceType: string
  itemBanks: ChosenBank[]
  includedAssessments: boolean
  passageId: string
  gradeLevels: string[]
  subjectId: string
  language: string[]
  /** With commas between them. */
  tags: string
  standards: Standard[]
}

export type SearchEvent = QuestionSearch & { clearSearch?: boolean }

/** Collects the words and filters of a search for questions. */
export class ItemBankAdvancedSearchPanel extends PromptablePanel {
  declare title: string
  declare query?: string
  /** The source type that is chosen at first. */
  declare provider?: string
  /** The search stays inside this bank: there is no place to choose. */
  declare bankId?: string
  /**
   * Set by resetFilter and replaced as a whole by change. A new filter needs a starting value in
   * resetFilter, as the fields are controlled.
   */
  declare choices: SearchChoices

  override get EVENTS() {
    return { ...super.EVENTS, START_ITEM_BANK_ADVANCED_SEARCH: 'item-bank:search' }
  }

  override init(options: object): void {
    super.init({ title: this.lang.drive.advancedSearch.titleLbl, ...options })
    // Comes after super.init because the starting choices depend on query and provider, which may
    // be among the options.
    this.resetFilter()
  }

  /**
   * Filled-in filters don't count as unsaved work.
   */
  override isDirty(): boolean {
    return false
  }

  resetFilter(): void {
    // The words return to the query the panel was opened with, not always to an empty one. An
    // empty provider falls back to the user's drive.
    this.choices = {
      ...{ query: this.query ?? '', sourceType: this.provider || SOURCE_TYPES.USER_DRIVE },
      ...{ itemBanks: [], includedAssessments: false, passageId: NO_PASSAGE },
      ...{ gradeLevels: [], subjectId: '', language: [], tags: '', standards: [] },
    }
  }

  _onAdvancedSearchClick(): void {
    // What isn't named here goes into the filter as it is: grade levels, subject, language and
    // includedAssessments. A field added to SearchChoices is therefore sent along without further
    // code.
    const { query, sourceType, itemBanks, passageId, tags, standards, ...chosen } = this.choices
    // Lists are brought to plain ids: a bank without an objectId is left out, and NO_PASSAGE
    // becomes an empty list, so that '0' is never looked for. Tags are split at commas and blank
    // ones dropped: 'algebra,,maps' gives two tags, and an empty text gives none.
    const filter = {
      ...chosen,
      includedItemBanks: true,
      itemBanks: itemBanks.flatMap(({ objectId }) => objectId ?? []),
      passageIds: passageId === NO_PASSAGE ? [] : [passageId],
      tags: tags.split(',').filter((tag) => tag.trim()),
      learningStandardItems: standards.map(({ id }) => id),
    }
    const search: SearchEvent = { query: query.trim(), sourceType, filter }
    this.trigger(this.EVENTS.START_ITEM_BANK_ADVANCED_SEARCH, search)
  }

  /** Beside Search and Cancel. */
  _moreActions(): ReactNode {
    return null
  }

  override _tplContent(): ReactNode {
    const { advancedSearch: texts, details } = this.lang.drive
    const { form } = details
    const { choices } = this
    const change = this.proxy(this.change)
    // Each row holds a field of choices, its picker, label and placeholder. The const assertion
    // keeps the field names as literal types, which lets choices[field] and the update below be
    // typed by field.
    const pickers = [
      ['gradeLevels', olderPickers['ov-grade-level-multiselect'], texts.gradeLbl, form.gradeLevelPlaceholder],
      ['subjectId', olderPickers['ov-subject-combobox'], form.subjectLbl, form.subjectPlaceholder],
      ['language', searchPickers['ov-language-multiselect'], form.languageLbl, form.languagePlaceholder],
    ] as const
    return (
      <PanelFrame
        title={this.title}
        focusesField
        submitText={texts.searchBtn}
        cancelText={texts.cancelBtn}
        moreActions={this._moreActions()}
        onSubmit={() => this._onAdvancedSearchClick()}
        onCancel={() => this.close()}
      >
        <TextField
          label={texts.keywordLbl}
          maxLength={500}
          value={choices.query}
          onChange={(query) => change({ query })}
        />
        {!this.bankId && this.renderPlace()}
        <TagsField value={choices.tags} onChange={(tags) => change({ tags })} />
        {pickers.map(([field, Picker, label, placeholder]) => (
          <Field key={field} label={label}>
            {(control) => (
              <Picker
                {...control}
                placeholder={placeholder}
                value={choices[field]}
                onChange={(ids) => change({ [field]: ids })}
              />
            )}
          </Field>
        ))}
        {this.renderPassages()}
        {AppConfig.hasStandards() && (
          <StandardsField value={choices.standards} onChange={(standards) => change({ standards })} />
        )}
      </PanelFrame>
    )
  }

  private renderPlace(): ReactNode {
    const { sourceType, itemBanks, includedAssessments } = this.choices
    const { search } = this.lang.bank
    // Another set of banks also resets the passage, since the one chosen may belong to a bank that
    // is no longer included. Another source goes further and clears the banks too; the key on the
    // multiselect then makes React build it anew for that source.
    const chooseBanks = (itemBanks: ChosenBank[]) => this.change({ itemBanks, passageId: NO_PASSAGE })
    return (
      <>
        <Field label={this.lang.drive.advancedSearch.providerLbl}>
          {(control) => (
            <ProviderDropdown
              {...control}
              includeResourcePack={false}
              includeFreeSite={false}
              value={getProviderIdForSourceType(sourceType)}
              onChange={({ sourceType }) => this.change({ sourceType, itemBanks: [], passageId: NO_PASSAGE })}
            />
          )}
        </Field>
        <Field label={search.banks}>
          {(control) => (
            <ItemBankMultiselect
              key={sourceType}
              {...control}
              sourceType={sourceType}
              value={itemBanks}
              onChange={chooseBanks}
            />
          )}
        </Field>
        <Switch
          label={search.assessments}
          checked={includedAssessments}
          onChange={(includedAssessments) => this.change({ includedAssessments })}
        />
      </>
    )
  }

  /** Passages belong to one bank. */
  private renderPassages(): ReactNode {
    const { itemBanks, passageId } = this.choices
    // The bank that the panel is held to comes first; otherwise exactly one bank must be chosen.
    // With none or two, bankId is undefined and the field is hidden, and the reset in renderPlace
    // has made sure that no hidden passage still narrows the search.
    const bankId = this.bankId ?? (itemBanks.length === 1 ? itemBanks[0]?.objectId : undefined)
    return (
      bankId && (
        <Field label={passageTexts().headerTxt}>
          {(control) => (
            <PassageDropdown
              {...control}
              activityBankId={bankId}
              value={passageId}
              onSelect={({ id }) => this.change({ passageId: id })}
            />
          )}
        </Field>
      )
    )
  }

  /**
   * Merges into the current choices and leaves the old object untouched, so one field's change
   * keeps the others. Callers that change the source or the banks must pass the dependent fields
   * in the same call.
   */
  private change(changes: Partial<SearchChoices>): void {
    this.choices = { ...this.choices, ...changes }
  }
}
