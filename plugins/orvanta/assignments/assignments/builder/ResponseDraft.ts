import { makeAutoObservable, runInAction } from 'mobx'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { LegacyStorageHelper } from '#foundation/utils/StorageHelper.ts'
import { plainText } from '#question-types/rules/plainText.ts'

const PAUSE = 3000

interface Kept {
  text: string
  /** What the school had when it was written. */
  base: string
}

/** A student's text on its way to the school. Until it has arrived the browser keeps it, also over a reload. */
export class ResponseDraft {
  text: string
  isSaved: boolean
  hasFailed = false
  private base: string
  private readonly key: string
  private readonly send: (text: string, base: string) => Promise<unknown>
  /** Tells whether another try makes sense. */
  private readonly onFailure: (failure: unknown, isFirst: boolean) => boolean
  private timer?: ReturnType<typeof setTimeout> = undefined
  private sending?: Promise<boolean> = undefined
  private isClosed = false

  constructor(responseId: string, stored: string, send: ResponseDraft['send'], onFailure: ResponseDraft['onFailure']) {
    this.key = `assignment-response.${responseId}`
    this.send = send
    this.onFailure = onFailure
    const kept = LegacyStorageHelper.getValue<Kept>(this.key)
    this.text = kept ? reconcile(kept, stored) : stored
    this.base = stored
    this.isSaved = this.text === stored
    makeAutoObservable(this, {}, { autoBind: true })
    if (this.isSaved) LegacyStorageHelper.removeValue(this.key)
    else void this.save()
  }

  write(text: string): void {
    this.text = text
    this.isSaved = false
    this.saveLater()
    try {
      LegacyStorageHelper.setValue(this.key, { text, base: this.base } satisfies Kept)
    } catch (error) {
      ErrorLog.error('ResponseDraft -> keep', error)
    }
  }

  /** Sends at once what isn't saved, one request at a time. Tells whether the school has it all. */
  save(): Promise<boolean> {
    clearTimeout(this.timer)
    this.sending ??= this.sendAll().finally(() => runInAction(() => (this.sending = undefined)))
    return this.sending
  }

  /** One last try; what is left waits in the browser for the next visit. */
  close(): void {
    this.isClosed = true
    void this.save()
  }

  private async sendAll(): Promise<boolean> {
    try {
      while (!this.isSaved) {
        const { text } = this
        await this.send(text, this.base)
        runInAction(() => (this.base = text))
        if (text === this.text) this.settle()
      }
    } catch (failure) {
      if (this.onFailure(failure, !this.hasFailed)) this.saveLater()
      runInAction(() => (this.hasFailed = true))
    }
    return this.isSaved
  }

  private settle(): void {
    this.isSaved = true
    this.hasFailed = false
    // A later visit may have begun to write meanwhile.
    if (LegacyStorageHelper.getValue<Kept>(this.key)?.text === this.text) LegacyStorageHelper.removeValue(this.key)
  }

  private saveLater(): void {
    clearTimeout(this.timer)
    if (!this.isClosed) this.timer = setTimeout(this.save, PAUSE)
  }
}

/** The student may have gone on at another device since: then neither text is dropped. */
function reconcile({ text, base }: Kept, stored: string): string {
  const [here, there] = [plainText(text), plainText(stored)]
  if (there === plainText(base) || here.includes(there)) return text
  return there.includes(here) ? stored : stored + text
}
