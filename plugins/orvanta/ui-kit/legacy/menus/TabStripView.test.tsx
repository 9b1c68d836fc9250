// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { LegacyView } from '../core/LegacyView.tsx'
import { type TabEntry, TabStripView } from './TabStripView.tsx'

class Text extends LegacyView {
  override _tplContent() {
    return this.get<string>('text')
  }
}

const makeTabs = (): TabEntry[] => ['Lessons', 'Polls'].map((name) => ({ name, content: Text, config: { text: name } }))

async function showStrip(dataSource: TabEntry[], options: object = {}) {
  const strip = new TabStripView({ dataSource, ...options })
  // Set before the first drawing, so the badge is part of the tab's text: 'Polls' and 3 read as
  // 'Polls3'.
  strip.updateCount(1, 3)
  await strip.render(document.body)
  return strip
}

const { LARGE, SMALL } = BaseComponent.RESOLUTION

beforeEach(() => {
  document.body.replaceChildren()
  // A strip writes its selection into the address and reads it when it is drawn, so a leftover
  // hash would choose the tab of the next test.
  location.hash = ''
  BaseComponent.pageResolution = LARGE
})

test('contents are made when their tab is first selected, and end with the strip', async () => {
  const tabs = makeTabs()
  const strip = await showStrip(tabs)
  // The default tab is already selected here, yet the second entry has no content until its own
  // tab is.
  expect([strip.findTab(1)?.textContent, tabs[1]?.contentInstance]).toEqual(['Polls3', undefined])
  const handleChange = vi.fn()
  strip.bind(strip.EVENTS.TAB_SELECTION_CHANGED, handleChange)
  strip.selectTab(strip.findTab(1))
  const polls = strip.getCurrentContent()
  // Going away and back must find the same instance. With the selection above, that makes three
  // changes; the default selection came before the handler was bound.
  for (const index of [0, 1]) strip.selectTab(strip.findTab(index))
  expect([strip.getCurrentContent(), location.hash]).toEqual([polls, '#/tab-s=1'])
  expect(handleChange).toHaveBeenCalledTimes(3)
  // The strip does not wait for a content's drawing, so the text may arrive after the selection.
  await vi.waitFor(() => expect(polls?.element?.textContent).toBe('Polls'))
  strip.destroy()
  expect([polls?.view, document.body.childElementCount]).toEqual([undefined, 0])
})

// Each row gives a title, the page's resolution, the address, the options and the expected index.
// In the last row the address wins over the default tab 0.
test.each([
  ['a large page selects the default tab', LARGE, '', {}, 0],
  ['a small page selects none', SMALL, '', {}, undefined],
  ['unless it has to', SMALL, '', { forceSelectFirstItem: true, defaultTab: 1 }, 1],
  ['the address names the tab of a page that is opened again', LARGE, '#!/class/tab-s=1', {}, 1],
])('%s', async (_, resolution, hash, options, expected) => {
  BaseComponent.pageResolution = resolution
  location.hash = hash
  const strip = await showStrip(makeTabs(), options)
  expect(strip.currentIndex).toBe(expected)
  strip.destroy()
})
