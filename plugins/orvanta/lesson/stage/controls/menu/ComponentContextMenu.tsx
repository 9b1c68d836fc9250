import type { Ref } from 'react'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import { getOptions, type MenuSubject } from './contextMenuOptions.ts'

export interface ComponentContextMenuProps extends MenuSubject {
  /** Offers `toggleDropdown`. */
  ref?: Ref<DropdownButton>
  wrapperCls?: string
  onSelect?: (action: string) => void
}

/** The actions for a component. It opens as soon as it is on the page. */
export function ComponentContextMenu({ ref, wrapperCls, onSelect, ...subject }: ComponentContextMenuProps) {
  return (
    <div className={wrapperCls}>
      <DropdownButton
        ref={ref}
        options={getOptions(subject)}
        autoShow
        hideButton
        disposedOnSelect={false}
        dropdownWrapperCls="context-menu"
        wrapperCls="component-context-menu-options"
        onSelect={({ action }) => onSelect?.(String(action))}
      />
    </div>
  )
}
