import { observer } from 'mobx-react-lite'
import { PanelDialog } from '#ui-kit/legacy/windows/PanelDialog.tsx'
import type { BankPage } from './BankPage.ts'

/** The panels that lie over the page. */
export const Flyouts = observer(function Flyouts({ page }: { page: BankPage }) {
  return page.promptables.map((panel, place) => (
    <PanelDialog
      // biome-ignore lint/suspicious/noArrayIndexKey: a stack only grows and shrinks at its end
      key={place}
      isFlyout
      wrapperCls="ov-bank-flyout"
      underlayColor="var(--ov-bank-scrim)"
      title={panel.get('title')}
      panel={panel}
      onClose={() => page.closePromptable(panel)}
    />
  ))
})
