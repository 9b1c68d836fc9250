/*
 * Collects the filters for a search of import jobs and hands them over with an event. init fills
 * the fields from the last search of the page or from defaults, and rendering starts the reads of
 * job types and staff suggestions. Submitting stores the search in a module variable before it
 * triggers the event, so the next panel opens with the same values. The job types are shared
 * between panels in the same way.
 */
import type { ReactNode } from 'react'
import { PanelFrame } from '#drive/PanelFrame.tsx'
import { NewestRead } from '#foundation/events/NewestRead.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import type { JobFilter, Named } from '#tenant-server/contract/setup.ts'
import { Combobox } from '#ui-kit/elements/choices/Combobox.tsx'
import { DropdownList } from '#ui-kit/elements/choices/DropdownList.tsx'
import { Field, TextField } from '#ui-kit/elements/form/Field.tsx'
import { PromptablePanel } from '#ui-kit/legacy/windows/PromptablePanel.tsx'
import { DatePicker } from '#ui-kit/pickers/dates/DatePicker.tsx'
import { type JobStaff, TenantSetupService } from '../TenantSetupService.ts'
import { afterAll } from './jobTexts.ts'

/**
 * The typed words with the filter that belongs to them; remembered and the event use this one
 * shape.
 */
export interface JobSearch {
  query: string
  filter?: JobFilter
}

/** Both last as long as the page. */
let remembered: JobSearch | undefined
/**
 * Filled by the first successful read and not read again after that.
 */
let jobTypes: Named[] | undefined

/** Searches imports by word, kind, days and the person who has started them. */
export class AdvancedJobSearch extends PromptablePanel {
  /**
   * Declared only for their types, since init sets the starting values through super.init; real
   * fields could overwrite them.
   */
  declare searchKeyword: string
  declare typeId: string
  declare startDateUpdate: number | null
  declare endDateUpdate: number | null
  declare userName: string
  declare staffId: string
  declare types?: Named[]
  declare suggestions?: JobStaff[]
  /**
   * Made anew by each init and shared by all calls of suggest, so that these reads can be ordered
   * among themselves.
   */
  declare staffReads: NewestRead
  declare isChanged?: boolean

  override get EVENTS() {
    return { ...super.EVENTS, START_ADVANCED_SEARCH: 'advanced.search:run' }
  }

  override init({ query = '', clearPreviousFilter }: { query?: string; clearPreviousFilter?: boolean }): void {
    // Must come before the filter is read below, or the old search would fill the fields once
    // more.
    if (clearPreviousFilter) remembered = undefined
    const { typeId = '', userName = '', userId = '', startTime, endTime } = remembered?.filter ?? {}
    // A remembered query wins even if it is empty, as only a missing one gives way to the query
    // passed in. Without remembered times the search runs from a day ago until now.
    super.init({
      searchKeyword: remembered?.query ?? query,
      typeId,
      startDateUpdate: startTime ?? dayjs(schoolNow()).subtract(1, 'day').valueOf(),
      endDateUpdate: endTime ?? schoolNow(),
      userName,
      staffId: userId,
      staffReads: new NewestRead(),
    })
    // Bound after super.init, so that the starting values don't count as changes.
    this.bind('change', () => (this.isChanged = true))
  }

  override afterRender(): void {
    super.afterRender()
    // Neither read is awaited, so the panel can be used meanwhile; both methods catch their own
    // failures.
    void this.loadTypes()
    void this.suggest(this.userName)
  }

  override isDirty(): boolean {
    return Boolean(this.isChanged)
  }

  _onAdvancedSearchClick(): void {
    // The days are widened to whole ones: 3 May 15:20 to 4 May 15:20 becomes 3 May 00:00 to the
    // last millisecond of 4 May. A cleared date is null, which dayjs would take as invalid, so it
    // is passed as undefined and means today.
    const filter = {
      typeId: this.typeId,
      startTime: dayjs(this.startDateUpdate ?? undefined)
        .startOf('day')
        .valueOf(),
      endTime: dayjs(this.endDateUpdate ?? undefined)
        .endOf('day')
        .valueOf(),
      userName: this.userName,
      userId: this.staffId,
      filterTime: schoolNow(),
    }
    // Listeners get the very object that is remembered, so changing it would change what the next
    // panel shows.
    remembered = { filter, query: this.searchKeyword.trim() }
    this.trigger(this.EVENTS.START_ADVANCED_SEARCH, remembered)
    this.close()
  }

  override _tplContent(): ReactNode {
    const { titleLbl, searchBtn, keywordLbl } = this.lang.drive.advancedSearch
    const texts = this.lang.config.jobView
    const types = afterAll(this.types)
    // Both pickers write straight to their field and allow no day after today.
    const day = (field: 'startDateUpdate' | 'endDateUpdate', label: string) => (
      <DatePicker label={label} max={schoolNow()} value={this[field]} onChange={(time) => this.set(field, time)} />
    )
    return (
      <PanelFrame
        title={titleLbl}
        focusesField
        submitText={searchBtn}
        onSubmit={this.proxy(this._onAdvancedSearchClick)}
        onCancel={this.proxy(this.cancelItemClick)}
      >
        <TextField label={keywordLbl} value={this.searchKeyword} onChange={(text) => this.set('searchKeyword', text)} />
        <Field label={texts.type}>
          {(control) => (
            <DropdownList
              {...control}
              className="ov-job-type-combobox"
              data={types}
              textField="name"
              valueField="id"
              value={types.find(({ id }) => id === this.typeId)}
              onSelect={(type) => this.set('typeId', (type as Named).id)}
            />
          )}
        </Field>
        <div className="ov-setup-pair">
          {day('startDateUpdate', texts.startDate)}
          {day('endDateUpdate', texts.endDate)}
        </div>
        <Field label={texts.staff}>
          {(control) => (
            <Combobox
              {...control}
              data={this.suggestions}
              textField="userName"
              valueField="userId"
              placeholder={texts.staffPlaceholder}
              value={this.staffId ? { userId: this.staffId, userName: this.userName } : this.userName}
              onChange={(staff) => this.chooseStaff(staff as JobStaff | string)}
            />
          )}
        </Field>
      </PanelFrame>
    )
  }

  private chooseStaff(staff: JobStaff | string): void {
    // Typed text arrives as a string and clears the id. After choosing noor with id 7, typing
    // "noo" leaves the name "noo" and no id, so the search doesn't keep the person chosen before.
    const { userId, userName } = typeof staff === 'string' ? { userId: '', userName: staff } : staff
    this.set('userName', userName)
    this.set('staffId', userId)
    // A chosen person needs no further suggestions; only typed text asks for new ones.
    if (!userId) void this.suggest(userName)
  }

  private async loadTypes(): Promise<void> {
    try {
      // A failed read assigns nothing, so the next panel tries again.
      jobTypes ??= (await TenantSetupService.getJobTypes()).data
      this.types = jobTypes
    } catch (failure) {
      showRefusal(failure, this.lang.config.details.errors.readFailed)
    }
  }

  /** Without suggestions a typed name is still searched for. */
  private async suggest(text: string): Promise<void> {
    try {
      const reply = await this.staffReads.run(() => TenantSetupService.getJobStaff(text))
      // A run without a reply leaves the present suggestions as they are.
      if (reply) this.suggestions = reply.answer
    } catch (error) {
      // Only logged, unlike a failure to read the types, because the field works without
      // suggestions.
      ErrorLog.error('AdvancedJobSearch -> suggest', error)
    }
  }
}
