import { PopupWindow } from '#foundation/hosts/PopupWindow.ts'
import { SSO_ERROR_CODES } from '../SSO_ERROR_CODES.ts'
import { RedirectLogin } from './RedirectLogin.ts'

/** Signs in at a provider in a window of its own. */
export class PopupLogin extends RedirectLogin {
  override async login(address: string, state?: string): Promise<string> {
    return RedirectLogin.poll({ ref: open(address), target: location.origin, state })
  }
}

function open(address: string): Window {
  try {
    return new PopupWindow({ url: address }).window
  } catch {
    throw SSO_ERROR_CODES.POPUP_BLOCKED
  }
}
