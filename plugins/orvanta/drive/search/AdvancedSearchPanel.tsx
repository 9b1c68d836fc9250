/*
 * Shows a form that narrows a search and, on submit, turns its choices into a filter that goes out
 * with an event; the search itself happens elsewhere. The fields read from one `choices` object
 * and replace it with a changed copy. Submitting also keeps that object in a module variable, so
 * the next panel of the page starts from the last search unless it is told to clear it. The
 * choices may name kinds of items, and only the filter has them spelled out as object types.
 */
import type { ReactNode } from 'react'
import { COMPONENT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { HashState } from '#foundation/utils/HashState.ts'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { olderPickers } from '#ui-kit/legacy/pickers/olderPickers.ts'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { StandardsField, TagsField } from '../details/propertyFields.tsx'
import { PanelFrame } from '../PanelFrame.tsx'
import { plain } from '../plain.ts'
import { type ComponentType, objectTypesOf } from '../services/componentTypes.ts'
import type { DriveFilter, Provider, Standard } from '../services/DriveResource.ts'
import { ProviderDropdown, searchPickers } from './searchPickers.tsx'

type ListField = 'objectTypes' | 'gradeLevels' | 'subjects' | 'languages' | 'regions'

/** The form as it was last searched with, for all panels of the page. */
let remembered: Choices | undefined

interface Choices extends Record<ListField, string[]> {
  query: string
  drive?: Partial<Provider>
  /** With commas between them. */
  tags: string
  /**
   * Those that come from a prefilter have nothing but their id, since the filter stores only ids.
   */
  standards: Standard[]
}

/** Narrows a search by source, type, grade, subject, language, country, standards and tags. */
export class AdvancedSearchPanel extends PromptablePanel {
  declare title: string
  declare query?: string
  declare prefilter?: DriveFilter
  declare provider?: Partial<Provider>
  declare clearPreviousFilter?: boolean
  declare choices: Choices

  override get EVENTS() {
    return { ...super.EVENTS, START_ADVANCED_SEARCH: 'advanced.search:run' }
  }

  override init(options: object): void {
    // The options come last, so a caller's title replaces the default one.
    super.init({ title: this.lang.drive.advancedSearch.titleLbl, ...options })
    // Must come before `choices` is set, which prefers the remembered form.
    if (this.clearPreviousFilter) remembered = undefined
    const {
      objectTypes = [],
      gradeLevels = [],
      subjects = [],
      languages = [],
      regions = [],
      ...more
    } = plain(this.prefilter) ?? {}
    // A remembered form wins as a whole: the query, prefilter and provider given to this panel are
    // then not looked at. Otherwise the prefilter is turned into form values, so tags ["frog",
    // "pond"] become the text "frog,pond". A drive in the prefilter goes before `provider`.
    this.choices = remembered ?? {
      query: this.query ?? '',
      drive: more.drive ?? plain(this.provider),
      objectTypes: [...objectTypes],
      gradeLevels,
      subjects,
      languages,
      regions,
      tags: more.tags?.join(',') ?? '',
      standards: more.learningStandardItems?.map((id) => ({ id })) ?? [],
    }
  }

  override isDirty(): boolean {
    // Choices that were not searched with are dropped when the panel closes, as only a search
    // remembers them.
    return false
  }

  _onAdvancedSearchClick(): void {
    // What is left in `lists` is grades, subjects, languages and regions, which the filter takes
    // under the same names.
    const { query, drive = {}, objectTypes, tags, standards, ...lists } = this.choices
    // Kept before the kinds are expanded, so that the pickers get back the values that were picked
    // in them.
    remembered = this.choices
    // Blank tags fall out: "frog,,pond" gives two tags, and an empty field gives an empty list.
    const filter: DriveFilter = {
      ...lists,
      objectTypes: this.getIds(objectTypes),
      learningStandardItems: standards.map(({ id }) => id),
      tags: tags.split(',').filter((tag) => tag.trim()),
      drive,
    }
    this.trigger(this.EVENTS.START_ADVANCED_SEARCH, { filter, query: query.trim() })
    this.close()
    void HashState.set('filter', '')
  }

  /** A kind of item stands for all its object types. */
  getIds(values: string[]): string[] {
    // The check ignores case. A kind becomes several entries and other values pass unchanged;
    // duplicates stay if two choices cover the same type.
    return values.flatMap((value) =>
      value.toUpperCase() in COMPONENT_TYPES ? objectTypesOf(value.toUpperCase() as ComponentType) : value,
    )
  }

  override _tplContent(): ReactNode {
    const { advancedSearch: texts, details } = this.lang.drive
    const { form } = details
    const { choices } = this
    // Makes a new object instead of writing into the old one, because after a search `remembered`
    // is that same object and would otherwise take on changes that were never searched with.
    const change = (changes: Partial<Choices>) => (this.choices = { ...this.choices, ...changes })
    // The first entry of each row is both the key in `choices` and the React key; `as const` keeps
    // it a literal type, so that `choices[field]` is known to be a list.
    const lists = [
      ['objectTypes', searchPickers['ov-resourcetype-provider-multiselect'], texts.typeLbl, texts.typePlaceholder],
      ['gradeLevels', olderPickers['ov-grade-level-multiselect'], texts.gradeLbl, form.gradeLevelPlaceholder],
      ['subjects', olderPickers['ov-subject-multiselect'], form.subjectLbl, form.subjectPlaceholder],
      ['languages', searchPickers['ov-language-multiselect'], form.languageLbl, form.languagePlaceholder],
      ['regions', olderPickers['ov-region-multiselect'], form.regionLbl, form.regionPlaceholder],
    ] as const
    return (
      <PanelFrame
        title={this.title}
        focusesField
        submitText={texts.searchBtn}
        cancelText={texts.cancelBtn}
        onSubmit={() => this._onAdvancedSearchClick()}
        onCancel={() => this.close()}
      >
        <TextField label={texts.keywordLbl} value={choices.query} onChange={(query) => change({ query })} />
        <Field label={texts.providerLbl}>
          {(control) => (
            <ProviderDropdown {...control} value={choices.drive?.id} onChange={(drive) => change({ drive })} />
          )}
        </Field>
        {lists.map(([field, Picker, label, placeholder]) => (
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
        <TagsField value={choices.tags} onChange={(tags) => change({ tags })} />
        {AppConfig.hasStandards() && (
          <StandardsField value={choices.standards} onChange={(standards) => change({ standards })} />
        )}
      </PanelFrame>
    )
  }
}
