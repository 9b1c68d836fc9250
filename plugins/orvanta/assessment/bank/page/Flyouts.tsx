import { observer } from 'mobx-react-lite'
import type { StackedPanel } from '#ui-kit/legacy/layouts/promptedPanels.ts'
import { PromptableWrapper } from '#ui-kit/legacy/windows/PromptableWrapper.tsx'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'
import type { BankPage } from './BankPage.ts'

/** The panels that lie over the page. Escape and a press beside one leave it, by its own rules. */
export const Flyouts = observer(function Flyouts({ page }: { page: BankPage }) {
  return page.promptables.map((panel: StackedPanel, place) => {
    const close = () => page.closePromptable(panel)
    const leave = () => (panel.onBlur ? panel.onBlur() : close())
    return (
      <OVAriaModal
        // biome-ignore lint/suspicious/noArrayIndexKey: a stack only grows and shrinks at its end
        key={place}
        active
        wrapperCls="ov-bank-flyout"
        titleText={panel.get('title')}
        underlayColor="var(--ov-bank-scrim)"
        underlayClickExits={false}
        onExit={leave}
        onUnderlayClick={leave}
      >
        <PromptableWrapper panel={panel} onClose={close} />
      </OVAriaModal>
    )
  })
})
