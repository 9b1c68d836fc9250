import { generateHouseId } from '../users/houseIds.ts'

/**
 * Sends what makes a record under a `draftId`, by which the school knows a request again: when the answer was lost,
 * the same request gets what the first has made. Keep one for as long as the form or page is open that asks.
 */
export class UnansweredRequests {
  private readonly draftIds = new Map<string, string>()

  async send<Body extends object, Answer>(
    body: Body,
    request: (body: Body & { draftId: string }) => Answer,
  ): Promise<Awaited<Answer>> {
    const wish = JSON.stringify(body)
    const draftId = this.draftIds.get(wish) ?? generateHouseId()
    this.draftIds.set(wish, draftId)
    const answer = await request({ ...body, draftId })
    this.draftIds.delete(wish)
    return answer
  }

  /** The same request means another record from now on. */
  forget(): void {
    this.draftIds.clear()
  }
}
