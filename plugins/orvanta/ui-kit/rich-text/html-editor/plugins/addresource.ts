/*
 * Offers a toolbar command that loads the resource picker, shows it through the editor's
 * `sourceComponent` and inserts the HTML of the chosen resource. When the picker is disposed of,
 * the editor's selection is unlocked and the text gets the focus back.
 */
import { lang } from '#foundation/locale/lang.ts'
import type { LegacyView } from '../../../legacy/core/LegacyView.tsx'
import { drivePanels } from '../../drivePanels.ts'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin, SourceComponent } from '../types.ts'
import { reportFailure } from './reportFailure.ts'

/** Inserts a picture or a sound from the resource picker, if the editor's owner can show panels. */
export const addresource: HtmlEditorPlugin = {
  name: 'addresource',
  commands: {
    openResources: {
      exec: addResource,
      canRun: ({ sourceComponent, config }) => Boolean(sourceComponent && config.addResourceBrowserLoader),
    },
  },
  items: {
    AddResource: {
      label: () => lang.elementEditor.htmlTools.AddResource,
      command: 'openResources',
      iconCls: 'p-icon-photo',
    },
  },
}

async function addResource(editor: HtmlEditor): Promise<void> {
  editor.view.dom.blur()
  try {
    const Picker = await drivePanels.loadResourcePicker()
    // Read only after the wait, since the owner may have withdrawn its `sourceComponent` or
    // destroyed the editor during loading.
    const { config, sourceComponent, status } = editor
    if (!sourceComponent || status === 'destroyed') return
    const picker = new Picker({
      maxResourceWidth: config.maxResourceWidth,
      maxResourceHeight: config.maxResourceHeight,
    })
    picker.bind(picker.EVENTS.RESOURCE_SELECT!, ({ htmlValue }: { htmlValue: string }) => editor.insertHtml(htmlValue))
    picker.bind(picker.EVENTS.DISPOSE!, () => editor.unlockSelection())
    promptThrough(sourceComponent, picker)
  } catch (error) {
    // `execCommand` doesn't await this function, so a failure is caught and reported here instead
    // of ending as an unhandled rejection.
    reportFailure('addresource -> load', error)
  }
}

/** The panels that a panel opens, at any depth, go the same way. */
function promptThrough(source: SourceComponent, panel: LegacyView): void {
  // Set before the panel is shown, so that its own calls of `prompt` already reach `source`.
  Object.assign(panel, { prompt: (next: LegacyView) => promptThrough(source, next) })
  source.prompt(panel)
}
