import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'

export type Answer<Data> = Promise<{ data: Data }>

/** Shared by the controllers. While `isLocalApp` is set they edit the file that the desktop shell has open. */
export const config = { isLocalApp: false }

/** Sends a request to the school, or to the shell, which answers as the school would. */
export async function sendRequest<Data = unknown>(path: string, body?: object, method = 'POST'): Answer<Data> {
  if (config.isLocalApp) return Object(await shellService().handleUpdate(path, body, method))
  const answer = await (method === 'GET' ? FetchClient.get(path) : FetchClient.post(path, body))
  return { data: answer.data as Data }
}

export function shellService(): NonNullable<typeof DesktopBridge.assessmentService> {
  if (!DesktopBridge.assessmentService) throw new Error('Assessment files open only in the desktop application')
  return DesktopBridge.assessmentService
}
