import { FetchClient } from '#foundation/rest/FetchClient.ts'

export const PollUploadService = {
  /** Stores a picture that answers a poll, also a guest's. The answer is its address. */
  async pollResourceUpload(lessonId: string, dataAddress: string): Promise<string> {
    const [head = '', data = ''] = dataAddress.split(';base64,')
    const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0))
    const form = new FormData()
    form.append('file', new Blob([bytes], { type: head.replace('data:', '') }))
    const path = `api/poll/v1/uploadResponseFile/${encodeURIComponent(lessonId)}`
    // A fault of the server must not take the student away from their answer.
    const answer: object = await FetchClient.upload(path, form, { withoutGateway: true })
    if (!('url' in answer)) throw new Error('The upload was answered without an address.')
    return String(answer.url)
  },
}
