import { makeAutoObservable, runInAction } from 'mobx'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LegacyStorageHelper } from '#foundation/utils/StorageHelper.ts'

const PAUSE = 3000

/** A text that has gone out and isn't answered, with the key by which the school knows it again. */
interface Sent {
  text: string
  key: string
}

interface Kept {
  text: string
  /** What the school had when it was written. */
  base: string
  sent?: Sent
  /** Devices are shared. */
  writer?: string
}

const keyOf = (responseId: string) => `assignment-response.${responseId}`

/** What the user has written in this browser and the school hasn't got, for a page that no longer opens. */
export function findLeftText(responseId: string): string | undefined {
  const { text, writer } = LegacyStorageHelper.getValue<Kept>(keyOf(responseId)) ?? {}
  return writer === UserStore.user?.userId ? text : undefined
}

/**
 * A student's text on its way to the school, which joins it with what comes from other devices. It goes on when its student
 * leaves, who finds it as it is on coming back. Until it has arrived the browser keeps it, also over a reload.
 */
export class ResponseDraft {
  text: string
  isSaved: boolean
  hasFailed = false
  private base: string
  private sent?: Sent
  private readonly key: string
  /** Gives what the school has then, if that is another text. */
  readonly send: (text: string, base: string, key: string) => Promise<string | null | undefined>
  /** Tells whether another try makes sense. */
  private onFailure: (failure: unknown, isFirst: boolean) => boolean
  private timer?: ReturnType<typeof setTimeout> = undefined
  private sending?: Promise<boolean> = undefined

  constructor(responseId: string, stored: string, send: ResponseDraft['send'], onFailure: ResponseDraft['onFailure']) {
    this.key = keyOf(responseId)
    this.send = send
    this.onFailure = onFailure
    const kept = LegacyStorageHelper.getValue<Kept>(this.key)
    this.isSaved = !kept || kept.text === stored
    this.text = kept?.text ?? stored
    this.base = this.isSaved ? stored : kept!.base
    this.sent = this.isSaved ? undefined : kept!.sent
    makeAutoObservable<this, 'onFailure'>(this, { onFailure: false }, { autoBind: true })
    if (this.isSaved) LegacyStorageHelper.removeValue(this.key)
    else void this.save()
  }

  write(text: string): void {
    this.text = text
    this.isSaved = false
    this.saveLater()
    this.keep()
  }

  /** Shows what another device has stored, unless something here is newer. */
  follow(stored: string): void {
    if (this.isSaved && stored !== this.base) this.text = this.base = stored
  }

  /** Sends at once what isn't saved, one request at a time. Tells whether the school has it all. */
  save(): Promise<boolean> {
    clearTimeout(this.timer)
    this.sending ??= this.sendAll().finally(() => runInAction(() => (this.sending = undefined)))
    return this.sending
  }

  /** Its student has come back to the page before the text has arrived. */
  reopen(onFailure: ResponseDraft['onFailure']): void {
    this.onFailure = onFailure
    void this.save()
  }

  /** The school takes it no more, and keeps what it has `stored`. Gives back what was written. */
  drop(stored: string): string {
    const { text } = this
    clearTimeout(this.timer)
    this.text = this.base = stored
    this.isSaved = true
    LegacyStorageHelper.removeValue(this.key)
    return text
  }

  private async sendAll(): Promise<boolean> {
    try {
      while (!this.isSaved) {
        const { text, key } = this.chooseNext()
        this.settle(text, (await this.send(text, this.base, key)) ?? text)
      }
    } catch (failure) {
      const isWorthwhile = this.onFailure(failure, !this.hasFailed)
      runInAction(() => {
        this.hasFailed = true
        if (!isWorthwhile) this.sent = undefined
      })
      if (isWorthwhile) this.saveLater()
    }
    return this.isSaved
  }

  /** What wasn't answered goes out again as it was: the school may have it already. */
  private chooseNext(): Sent {
    this.sent ??= { text: this.text, key: generateHouseId() }
    this.keep()
    return this.sent
  }

  private settle(sent: string, stored: string): void {
    this.sent = undefined
    this.isSaved = sent === this.text
    this.base = this.isSaved ? stored : sent
    if (!this.isSaved) return
    this.text = stored
    this.hasFailed = false
    LegacyStorageHelper.removeValue(this.key)
  }

  private keep(): void {
    const { text, base, sent } = this
    LegacyStorageHelper.setValue(this.key, { text, base, sent, writer: UserStore.user?.userId } satisfies Kept)
  }

  private saveLater(): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(this.save, PAUSE)
  }
}
