import { Listeners } from '../../Listeners.ts'
import { StatefulWindow } from '../../StatefulWindow.ts'
import type { Screen, Table } from '../../types.ts'
import { afterAction, broughtHome, placedAt } from '../../windowRules.ts'
import type { WindowAction, WindowState } from '../../wire.ts'
import type { DressedWindow } from '../dressing/WindowDressing.ts'
import type { SharedState } from '../SharedState.ts'
import type { HostWindow } from '../types.ts'
import type { Page } from './Page.ts'
import { worldName } from './pageScript.ts'

/** One of the shell's windows. Its state here is the truth that all pages mirror. */
export class Window extends StatefulWindow implements HostWindow<Table> {
  readonly id: string
  readonly page: Page
  /** Main has closed it, and its page may still go against that. */
  isClosing = false
  protected override state: WindowState
  private readonly dressed: DressedWindow
  private readonly sharedState: SharedState
  private readonly screen: Screen
  /** With one, its user can size and fetch it. Without, only the application has a say in where it stands. */
  private readonly hasFrame: boolean
  private readonly listeners = new Listeners()
  private decideClose: (() => boolean) | undefined

  constructor(
    page: Page,
    dressed: DressedWindow,
    state: WindowState,
    sharedState: SharedState,
    screen: Screen,
    hasFrame: boolean,
  ) {
    super()
    this.id = page.windowId
    this.page = page
    this.dressed = dressed
    this.state = state
    this.sharedState = sharedState
    this.screen = screen
    this.hasFrame = hasFrame
    this.setState(state)
    dressed.onMoved((bounds) =>
      this.setState(hasFrame ? placedAt(this.state, bounds, screen) : { ...this.state, bounds }),
    )
    page.session.on('Page.javascriptDialogOpening', ({ type, hasBrowserHandler }) => {
      if (type !== 'beforeunload' || (hasBrowserHandler && this.isUsersToDecide())) return
      // A browser that ends asks, but waits for no answer.
      page.session.send('Page.handleJavaScriptDialog', { accept: this.mayUnload() }).catch(() => {})
    })
  }

  override act(action: WindowAction): void {
    this.setState(afterAction(this.state, action, this.screen))
    const { dressed } = this
    switch (action.do) {
      case 'setBounds':
      case 'center':
        dressed.place(this.state.bounds)
        break
      case 'setShape':
        dressed.setShape(action.shape)
        break
      case 'setSkipTaskbar':
        dressed.setSkipTaskbar(action.skip)
        break
      case 'freeze':
        dressed.freeze(action.area)
        break
      case 'thaw':
      case 'show':
      case 'hide':
      case 'restore':
      case 'focus':
      case 'blur':
        dressed[action.do]()
        break
      case 'close':
        this.isClosing = true
        this.page.close()
    }
  }

  /** After a change of the displays. The window manager may push it aside on the way, and needn't have told yet. */
  goHome(): void {
    if (this.hasFrame) return
    this.setState(broughtHome(this.state, this.screen.displays()))
    this.dressed.place(this.state.bounds)
  }

  onClose(decide: () => boolean): void {
    this.decideClose = decide
    // Only a page that guards its unloading lets itself be asked. This guard stands beside the page's own scripts, unseen by them.
    this.page.session.tell('Page.addScriptToEvaluateOnNewDocument', {
      source: `if (window.top === window) addEventListener('beforeunload', (event) => event.isTrusted && event.preventDefault())`,
      worldName,
      runImmediately: true,
    })
  }

  onClosed(listener: () => void): void {
    this.listeners.on('closed', listener)
  }

  /** The browser has closed the window. */
  closed(): void {
    this.listeners.emit('closed')
  }

  /** The browser itself asks about what was typed on a page of which the application knows nothing. */
  private isUsersToDecide(): boolean {
    return !this.isClosing && !this.decideClose && !this.page.isGuarded
  }

  private mayUnload(): boolean {
    const isUsersClose = !this.isClosing && !this.page.isNavigating
    if (isUsersClose && this.decideClose?.() === false) return false
    const mayGo = this.page.mayUnload()
    if (!mayGo) this.isClosing = false
    return mayGo
  }

  private setState(state: WindowState): void {
    this.state = state
    this.sharedState.set(`window:${this.id}`, state)
  }
}
