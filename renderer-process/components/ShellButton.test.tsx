// @vitest-environment happy-dom
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { ShellButton, type ShellButtonProps } from './ShellButton.tsx'

// The quotes make each row match the whole class attribute, order included. Type 4 lies past the
// end of the list of looks, so it gives undefined, which clsx leaves out.
test.each<[string, ShellButtonProps, string]>([
  ['is secondary by default', {}, 'button button-secondary'],
  ['has no look for an unknown type', { type: 4 }, 'button'],
  [
    'names its parts in order',
    { type: 1, icon: 'p-icon-plus', style: 'full', isLoading: true, wrapperCls: 'create' },
    'button button-primary p-icon-plus mod-full mod-loading create',
  ],
])('a button %s', (_, props, classes) => {
  expect(renderToStaticMarkup(<ShellButton {...props} />)).toContain(`class="${classes}"`)
})
