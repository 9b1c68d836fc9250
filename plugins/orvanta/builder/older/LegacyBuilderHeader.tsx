/*
 * Draws the bar at the top of an older builder and turns presses on Save and Exit into events,
 * which the owner binds through EVENTS. The owner steers it through setters that write with set,
 * so a value given before the first render is already there when the header is drawn. A subclass
 * adds its own buttons through _headerActions. Everyone but students also gets the intro video,
 * and showVideo decides whether it runs.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { HelpButton } from '#frame/help/HelpButton.tsx'
import { DocumentHeader } from '#ui-kit/elements/builder-header/DocumentHeader.tsx'
import { SaveButton } from '#ui-kit/elements/builder-header/SaveButton.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { bind } from '#ui-kit/legacy/binders/binders.tsx'
import { LegacyView, type Plugin } from '#ui-kit/legacy/core/LegacyView.tsx'
import { IntroVideo } from '#ui-kit/media/IntroVideo.tsx'

/** The header of the builders of packs, courses, notebooks and assignments. It saves and leaves nothing itself. */
export class LegacyBuilderHeader extends LegacyView {
  declare _builderHeader: string
  declare _entityName: string
  /**
   * Feeds both the Save button and the saved mark. With a name and _canAct on, true gives isSaved
   * false; without a name, or with _canAct off, isSaved is undefined, neither saved nor unsaved.
   */
  declare _canSave: boolean
  /** There is something open that the buttons of a subclass can act on. */
  declare _canAct: boolean
  /** Also the key of the builder's intro video. */
  declare headerClass: string
  declare helpKeyword?: string
  declare showVideo: boolean

  override init(options: object): void {
    // The defaults come first, so the caller's options win. helpKeyword has no default and stays
    // undefined unless it is passed.
    const shown = { _builderHeader: '', _entityName: '', _canSave: true, _canAct: true, showVideo: true }
    super.init({ ...shown, headerClass: '', ...options })
  }

  override get EVENTS() {
    return { ...super.EVENTS, SAVE_CLICK: 'save:click', EXIT_CLICK: 'exit:click' }
  }

  override get defaultPlugins(): Plugin[] {
    return [{ type: 'net.check', loader: () => import('#ui-kit/legacy/menus/NetworkCheckPlugin.tsx') }]
  }

  /** An empty name leaves the one that is shown. */
  updateEntityName(name?: string): boolean {
    if (name) this.set('_entityName', name)
    return Boolean(name)
  }

  enableSave(isEnabled: boolean): void {
    this.set('_canSave', isEnabled)
  }

  enableActions(isEnabled: boolean): void {
    this.set('_canAct', isEnabled)
  }

  /**
   * Without an argument it flips the current value; with one it sets that value, so repeated calls
   * are harmless.
   */
  toggleShowVideo(show = !this.showVideo): void {
    this.set('showVideo', show)
  }

  /**
   * Reads nothing but showVideo: false there makes this true, which hides the video by force while
   * isStopped halts it.
   */
  isNewBuilder(): boolean {
    return !this.showVideo
  }

  /** The buttons of a subclass, which stand before Exit. */
  _headerActions(): ReactNode {
    return null
  }

  override _tplContent(): ReactNode {
    return (
      <>
        <DocumentHeader
          wrapperCls={this.headerClass}
          purpose={this._builderHeader}
          name={this._entityName}
          isSaved={this._canAct && this._entityName ? !this._canSave : undefined}
        >
          <span {...bind(this, { element: 'pluginContainerDOM' })} />
          <HelpButton alignDropdownLeft helpKeyword={this.helpKeyword} />
          <SaveButton isModified={this._canSave} onButtonDidClick={() => this.trigger(this.EVENTS.SAVE_CLICK, {})} />
          {this._headerActions()}
          <Button buttonType={3} text={lang.core.header.exit} action={() => this.trigger(this.EVENTS.EXIT_CLICK, {})} />
        </DocumentHeader>
        {!UserContext.isStudent() && (
          <IntroVideo
            videoKey={this.headerClass}
            forceHideFunction={() => this.isNewBuilder()}
            isStopped={!this.showVideo}
          />
        )}
      </>
    )
  }
}
