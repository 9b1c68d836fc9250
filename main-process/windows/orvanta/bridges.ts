import { join } from 'node:path'
import { windowUrl } from '#common/shell/windowUrl.ts'
import type { PageKind, WindowOptions } from '#host/types.ts'
import type { Shell } from '../../shell.ts'

type WebAppKind = Exclude<PageKind, 'shell'>

const scripts: Record<WebAppKind, string> = {
  offline: 'OfflineWindowBridge',
  whiteboard: 'WhiteboardWindowBridge',
  session: 'SessionWindowBridge',
  provider: 'ProviderWindowBridge',
  online: 'OnlineWindowBridge',
}

/**
 * What a window of the web application needs so that its page finds `desktop`. Only the local copy gets it, and the
 * school's own pages in the kinds of windows that show them; whatever else such a window comes to show does not.
 */
export function bridgeOptions(
  { app, windows }: Pick<Shell, 'app' | 'windows'>,
  kind: WebAppKind,
  tenant = String(windows.shared.get('tenant') ?? ''),
): Pick<WindowOptions, 'kind' | 'bridge' | 'bridgeOrigins'> {
  const showsSchool = kind === 'online' || kind === 'provider' || kind === 'session'
  return {
    kind,
    bridge: join(app.info.paths.app, 'bridges', `${scripts[kind]}.js`),
    bridgeOrigins: webOrigins(showsSchool ? tenant : windowUrl.localURL(true)),
  }
}

/** Files have no origin; the host knows the application's own by their place. */
function webOrigins(address: string): string[] {
  return /^https?:/i.test(address) && URL.canParse(address) ? [new URL(address).origin] : []
}
