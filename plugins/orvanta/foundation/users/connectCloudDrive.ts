import { PopupWindow } from '../hosts/PopupWindow.ts'
import { RestClient } from '../rest/RestClient.ts'

const LOOK_EVERY = 250

/** Has the user give the school access to a cloud drive, in the provider's own window. */
export const connectCloudDrive = (sourceType: string) => connectProvider('/drive', { sourceType })

/** The same for any service whose `connect` and `finishConnecting` the school answers under a path. */
export async function connectProvider(path: string, which: object = {}): Promise<void> {
  // At once: a browser opens windows only for the user's own press.
  const popup = openWindow()
  try {
    const { url } = await RestClient.post<{ url: string }>({ url: `${path}/connect`, data: which })
    popup.location.href = url
    const answer = await waitForReturn(popup)
    const [code, state] = [answer?.get('code'), answer?.get('state')]
    if (!code) throw { error: { message: answer?.get('error') ?? 'The window was closed.' } }
    await RestClient.post({ url: `${path}/finishConnecting`, data: { ...which, code, state } })
  } finally {
    popup.close()
  }
}

function openWindow(): Window {
  try {
    return new PopupWindow().window
  } catch {
    throw { error: { popupWindowFailed: true } }
  }
}

/** What the provider has sent the window back with; nothing when the user has closed it. */
async function waitForReturn(popup: Window): Promise<URLSearchParams | undefined> {
  while (!popup.closed) {
    try {
      if (popup.location.pathname.endsWith('/drive/connected')) return new URLSearchParams(popup.location.search)
    } catch {
      // The address of the provider's page can't be read.
    }
    await new Promise((resolve) => setTimeout(resolve, LOOK_EVERY))
  }
  return undefined
}
