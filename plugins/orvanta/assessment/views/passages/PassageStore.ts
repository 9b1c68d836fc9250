import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { lang } from '#foundation/locale/lang.ts'
import { outliveDeletion, PartsGone } from '#foundation/rest/outliveDeletion.ts'
import { hasError } from '#foundation/utils/hasError.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import type { Passage } from '../../model/Question.ts'
import { newTempId } from '../../model/tempIds.ts'
import { PassageController } from '../../services/PassageController.ts'
import { config } from '../../services/sendRequest.ts'
import { showFailure } from '../showFailure.ts'

const NO_PASSAGE: Partial<Passage> = {
  get title() {
    return lang.assessmentPassage.passageItem.noPassageTitle
  },
}

/** The passages of one assessment, the one on show, and the one being written. It tells of its failures itself. */
export class PassageStore {
  passageSchema: Passage[] = []
  passageSchemaItem = NO_PASSAGE
  /** What is being written; it outlasts the panel. */
  currentPassage: Partial<Passage> | undefined = undefined
  currentPassageDirty = false
  /** Counts the passages that were begun: a new one has no id by which it could be told from the next. */
  private begun = 0
  private requests = 0
  /** Of two quick choices the later one counts. */
  private wanted: string | undefined

  constructor() {
    const whole = { passageSchema: observableRef, passageSchemaItem: observableRef, currentPassage: observableRef }
    makeAutoObservable(this, whole, { autoBind: true })
  }

  get loading(): boolean {
    return this.requests > 0
  }

  setEmptyPassage(): Partial<Passage> {
    this.wanted = undefined
    this.passageSchemaItem = NO_PASSAGE
    return NO_PASSAGE
  }

  /** In an assessment's file nothing is stored twice. */
  begin(): void {
    this.edit(config.isLocalApp ? {} : { draftId: newTempId() })
  }

  /** Begins to write a passage; without one, ends that. */
  edit(passage?: Partial<Passage>): void {
    this.currentPassage = passage
    this.currentPassageDirty = false
    this.begun += 1
  }

  change(fields: Partial<Passage>): void {
    if (!this.currentPassage) return
    this.currentPassage = { ...this.currentPassage, ...fields }
    this.currentPassageDirty = true
  }

  async loadPassages(assessmentId: string): Promise<void> {
    await this.request(PassageController.fullyLoadedPassage(assessmentId), 'loadFailed', (list) => {
      this.passageSchema = list
    })
  }

  async getPassage(id?: string): Promise<Passage | undefined> {
    if (!id) return void this.setEmptyPassage()
    this.wanted = id
    // The one before belongs to another question, and must not be edited in its place.
    this.passageSchemaItem = this.passageSchema.find((known) => known.id === id) ?? NO_PASSAGE
    const passage = await this.request(PassageController.getPassage(id), 'loadFailed', (found) => {
      if (this.wanted === id) this.passageSchemaItem = found ?? NO_PASSAGE
    })
    return this.wanted === id ? passage : undefined
  }

  /** Whether it is gone. */
  async deletePassage(passageId: string): Promise<boolean> {
    const seen = [this.currentPassage, this.passageSchemaItem].find((passage) => passage?.id === passageId)
    const deleting = PassageController.deletePassage({ passageId, lastUpdatedOn: seen?.lastUpdatedOn }).then(
      () => ({ data: true }),
      async (reason) => {
        if (hasError(reason, MESSAGE_KEYS.changedSince)) await this.showStored(passageId)
        throw reason
      },
    )
    const isGone = await this.request(deleting, 'saveFailed', () => {
      this.passageSchema = this.passageSchema.filter(({ id }) => id !== passageId)
      this.setEmptyPassage()
    })
    return isGone ?? false
  }

  /** As somebody else has left it. */
  private async showStored(id: string): Promise<void> {
    const stored = await this.getPassage(id)
    if (this.currentPassage?.id === id) this.edit(stored)
  }

  /** After a failure it gives nothing, and what was written stays. So does what is written meanwhile. */
  savePassage(passage: Partial<Passage>): Promise<Passage | undefined> {
    const { currentPassage: written, begun } = this
    const title = passage.title?.trim() || lang.assessmentPassage.passagePanel.untitled
    const store = () => PassageController.savePassage({ ...passage, title })
    const parts = passage.id ? [passage.id] : []
    const saving = outliveDeletion(passage.assessmentId ?? passage.activityBankId, store, { parts }).catch((reason) => {
      if (!(reason instanceof PartsGone)) throw reason
      // Deleted elsewhere, it becomes a new one.
      return PassageController.savePassage({
        ...passage,
        title,
        id: undefined,
        draftId: undefined,
        lastUpdatedOn: undefined,
      })
    })
    return this.request(saving, 'saveFailed', (saved) => {
      this.passageSchema = [...this.passageSchema.filter(({ id }) => id !== saved.id && id !== passage.id), saved]
      this.passageSchemaItem = saved
      this.wanted = saved.id
      const { id, lastUpdatedOn } = saved
      if (this.currentPassage === written) this.edit()
      else if (this.begun === begun) this.change({ id, lastUpdatedOn })
    })
  }

  private async request<Data>(
    answer: Promise<{ data: Data }>,
    failure: 'loadFailed' | 'saveFailed',
    take: (data: Data) => void,
  ): Promise<Data | undefined> {
    this.requests++
    try {
      const { data } = await answer
      runInAction(() => take(data))
      return data
    } catch (error) {
      showFailure('PassageStore', error, lang.assessmentPassage.passagePanel[failure])
      return undefined
    } finally {
      runInAction(() => this.requests--)
    }
  }
}
