/*
 * Polls the server for the state of one publishing until it is published, has failed or the
 * requests are used up. The ticker starts `ask` every half second without waiting for the answer
 * before, so several requests can be under way; `hasEnded` lets only the first final answer
 * through.
 */
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices, showError } from '#foundation/notices/showNotice.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { showSuccess } from '../notices.ts'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'

/**
 * In milliseconds: 20 requests at 500 each make the ten seconds.
 */
const INTERVAL = 500
const MOST_REQUESTS = 20

/** Asks for about ten seconds whether a publishing has ended, and tells the user once. */
export function followPublishing(publishTrackerId: string, onPublished: (productId?: number | string) => void): void {
  const { publishPollSuccessMsg, publishPollErrorMsg } = lang.drive.details.publish
  let requests = 0
  let hasEnded = false
  const ask = async () => {
    const { status, productId } = await ResourceProviderService.getResourcePublishStatus(publishTrackerId)
    if (hasEnded || (status !== 'PUBLISHED' && status !== 'FAILED')) return
    hasEnded = true
    clearInterval(ticker)
    clearNotices()
    if (status === 'FAILED') return showError(publishPollErrorMsg)
    onPublished(productId)
    showSuccess(publishPollSuccessMsg)
  }
  const ticker = setInterval(() => {
    // The last request is still sent after the ticker stops. One that fails is only logged, and
    // the next tick asks again.
    if (++requests === MOST_REQUESTS) clearInterval(ticker)
    ask().catch((error) => ErrorLog.error('followPublishing -> ask', error))
  }, INTERVAL)
}
