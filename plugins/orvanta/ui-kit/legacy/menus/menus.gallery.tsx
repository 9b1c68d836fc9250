/*
 * Samples of the dropdown menu and the tab strip, with their events written to the gallery's log.
 * The menu sample makes and destroys its view itself, while the strip is handed to
 * LegacyViewRenderer as a class with its config.
 */
import { useEffect, useState } from 'react'
import { Button } from '../../elements/buttons/Button.tsx'
import type { Gallery } from '../../gallery/gallery.ts'
import { LegacyView } from '../core/LegacyView.tsx'
import type { RecordEvent } from '../core/ObservableRecord.ts'
import { LegacyViewRenderer } from '../LegacyViewRenderer.tsx'
import { DropdownMenuView } from './DropdownMenuView.tsx'
import { TabStripView } from './TabStripView.tsx'

class Text extends LegacyView {
  override _tplContent() {
    return <p>{this.get<string>('text')}</p>
  }
}

/**
 * A function, because a strip writes contentInstance into the entries it gets: each call gives new
 * entries without contents.
 */
const tabs = () =>
  ['Lessons', 'Polls', 'Files'].map((name) => ({
    name,
    content: Text,
    config: { text: `${name} of class 7B` },
  }))

const gallery: Gallery = {
  DropdownMenuView: function DropdownMenuSample({ log }) {
    // Made in the state's initializer, so that drawing the sample again keeps the same menu and
    // its bound handler.
    const [menu] = useState(() => {
      const view = new DropdownMenuView({
        header: 'Lesson',
        dataSource: [
          { text: 'Rename', icon: 'p-icon-pencil', event: 'rename' },
          { text: 'Copy', icon: 'p-icon-duplicate' },
          { text: '-' },
          { text: 'Details', isToggle: true, toggleStatus: () => false, preventHide: true },
        ],
      })
      view.bind(view.EVENTS.MENU_SELECTION_CHANGED, ({ item }: RecordEvent) =>
        log('menu:selection:changed')((item as { text: string }).text),
      )
      return view
    })
    // The menu is made outside React's tree, so it has to be destroyed when the sample goes away.
    useEffect(() => () => menu.destroy(), [menu])
    return (
      <>
        <Button text="Open the menu" action={({ currentTarget }) => void menu.show(currentTarget)} />
        <a href="#elsewhere">A link outside</a>
      </>
    )
  },
  TabStripView: ({ log }) => (
    <LegacyViewRenderer
      controller={TabStripView}
      config={{ dataSource: tabs(), SELECTION_STATE: 'tab-demo' }}
      onComponentDidLoad={(strip: TabStripView) => {
        // Index 1 is the second entry, so the badge stands at Polls.
        strip.updateCount(1, 3)
        strip.bind(strip.EVENTS.TAB_SELECTION_CHANGED, ({ index }: RecordEvent) => log('tab:selection:changed')(index))
      }}
    />
  ),
}

export default gallery
