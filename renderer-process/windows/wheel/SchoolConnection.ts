import { connectionService } from '../../services/connectionService.ts'
import { tenantService } from '../../services/tenantService.ts'

/** While the school doesn't answer, it is asked again and again. */
const QUESTION_PAUSE = 5000

/** Notices when the school stops answering, and when it is back. */
export class SchoolConnection {
  private readonly isOnline: () => boolean
  private readonly note: (isOnline: boolean) => void
  private question = 0
  private nextQuestion: ReturnType<typeof setTimeout> | undefined

  /** `isOnline` is what was noted last. */
  constructor(isOnline: () => boolean, note: (isOnline: boolean) => void) {
    this.isOnline = isOnline
    this.note = note
  }

  attach(): void {
    addEventListener('online', this.handleNetworkStatusDidChange)
    addEventListener('offline', this.handleNetworkStatusDidChange)
  }

  detach(): void {
    removeEventListener('online', this.handleNetworkStatusDidChange)
    removeEventListener('offline', this.handleNetworkStatusDidChange)
    this.question += 1
    clearTimeout(this.nextQuestion)
  }

  /** A school on this computer answers without any network, so what the browser says of that is only a reason to ask. */
  readonly handleNetworkStatusDidChange = async (): Promise<void> => {
    clearTimeout(this.nextQuestion)
    const question = ++this.question
    const answer = connectionService.hasOrvantaConnection(tenantService.tenant)
    const isOnline = await answer.then(
      () => true,
      () => false,
    )
    if (question !== this.question) return
    if (!isOnline) this.nextQuestion = setTimeout(this.handleNetworkStatusDidChange, QUESTION_PAUSE)
    if (isOnline || this.isOnline()) this.note(isOnline)
  }
}
