/*
 * Shows each layout of this folder with small sample views in its columns. LegacyViewRenderer
 * creates the layout from its class and passes it to onComponentDidLoad, where the entry fills the
 * columns through the layout's own render methods. The ModuleLayout entry goes further: its right
 * column holds a panel with actions, one of which prompts a second panel on the layout's stack and
 * logs its opening and disposal.
 */
import type { ReactNode } from 'react'
import { Checkbox } from '../../elements/choices/Checkbox.tsx'
import type { Gallery } from '../../gallery/gallery.ts'
import { bind } from '../binders/binders.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import type { RecordEvent } from '../core/ObservableRecord.ts'
import { LegacyViewRenderer } from '../LegacyViewRenderer.tsx'
import { PromptablePanel } from '../windows/PromptablePanel.tsx'
import { ActionPanel } from './ActionPanel.tsx'
import { CollapsableModuleLayout } from './CollapsableModuleLayout.tsx'
import { ModuleLayout } from './ModuleLayout.tsx'
import { BodyWrapperLayout, ModulePageView } from './pageViews.tsx'
import { TwoColumnModuleLayout } from './TwoColumnModuleLayout.tsx'

/**
 * Draws nothing but its name, which makes it plain in the gallery which column a view landed in.
 */
class Area extends LegacyView {
  override _tplContent() {
    return <p>{this.get<string>('name')}</p>
  }
}

const area = (name: string) => new Area({ name })

class RenamePanel extends PromptablePanel {
  /**
   * The panel is dirty once the typed name differs from that of the item. Both start as
   * "Fractions", so it opens unchanged, and typing the old name again makes it clean.
   */
  override isDirty(): boolean {
    return this.get('name') !== this.get('item.name')
  }

  override _tplContent(): ReactNode {
    return (
      <div className="panel-body-inner">
        <label className="form-row">
          New name
          <input {...bind(this, { value: 'name' }, { className: 'form-control' })} />
        </label>
        <Checkbox label="In copies too" hideLabel={false} {...bind(this, { checked: 'isForCopies' })} />
      </div>
    )
  }
}

class LessonPanel extends ActionPanel {
  override _panelContent(): ReactNode {
    return <p>Three cards, made yesterday</p>
  }
}

/**
 * One action of each kind: RENAME opens a panel of the given class with the given config, SHARE
 * calls a handler, and PUBLISH is left out because its capable answers false.
 */
const ACTIONS = {
  RENAME: {
    actionText: 'Rename',
    actionIcon: 'button-primary pencil',
    actionClass: RenamePanel,
    actionClassConfig: { name: 'Fractions' },
  },
  SHARE: { actionText: 'Share', actionIcon: 'share', handler: () => {} },
  PUBLISH: { actionText: 'Publish', capable: () => false },
}

const gallery: Gallery = {
  ModuleLayout: ({ log }) => (
    <LegacyViewRenderer
      controller={ModuleLayout}
      onComponentDidLoad={(layout: ModuleLayout) => {
        const panel = new LessonPanel({ title: 'Fractions', autoPanelLayout: true })
        // Bound before the actions are loaded and the panel is rendered, so that no prompt goes
        // unlogged. The prompted panel shadows the outer one inside this handler.
        panel.bind('prompted', ({ panel }: RecordEvent) => {
          log('prompted')()
          const prompted = panel as RenamePanel
          // Logs the end of the prompted panel, whichever way it is closed.
          prompted.bind(prompted.EVENTS.DISPOSE, () => log('dispose')())
        })
        panel.loadItemActions({ name: 'Fractions' }, ACTIONS)
        void layout.renderTop(area('Drive'))
        void layout.renderLeft(area('Folders'))
        void layout.renderCenter(area('Lessons'))
        // Rendered last, so the right column ends up with the focus. renderRight also binds the
        // panel's prompt event, without which the rename panel would not open on this layout.
        void layout.renderRight(panel)
      }}
    />
  ),
  TwoColumnModuleLayout: () => (
    <LegacyViewRenderer
      controller={TwoColumnModuleLayout}
      onComponentDidLoad={(layout: TwoColumnModuleLayout) => {
        void layout.renderLeft(area('Classes'))
        // As the later call, this one decides the focus: the left column is marked inactive and
        // the way back appears.
        void layout.renderRight(area('Students'))
      }}
    />
  ),
  CollapsableModuleLayout: () => (
    <LegacyViewRenderer
      controller={CollapsableModuleLayout}
      onComponentDidLoad={(layout: CollapsableModuleLayout) => {
        // This layout has two more places than its columns: a toolbar and a collapsable panel.
        void layout._renderModuleToolbar(area('Toolbar'))
        void layout.renderLeft(area('Questions'))
        void layout.renderRight(area('Results'))
        void layout.renderCollapsablePanel(area('Groups'))
      }}
    />
  ),
  ModulePageView: () => (
    <LegacyViewRenderer
      controller={ModulePageView}
      onComponentDidLoad={(page: ModulePageView) => {
        // The header's place stays hidden until this call, which also makes it visible.
        void page.renderPageHeader(area('Header'))
        void page.renderPageModule(area('Module'))
      }}
    />
  ),
  BodyWrapperLayout: () => (
    <LegacyViewRenderer
      controller={BodyWrapperLayout}
      onComponentDidLoad={(page: BodyWrapperLayout) => {
        void page.renderLeft(area('Start'))
        void page.renderCenter(area('Contents'))
      }}
    />
  ),
}

export default gallery
