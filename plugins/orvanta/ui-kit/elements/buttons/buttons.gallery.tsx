/*
 * Shows the buttons and menus of this folder as live samples, one function for each entry of the
 * gallery object. A sample gets log, which makes a named callback, so that what a component
 * reports can be followed by name. The card menu is shared by several samples, while the pen
 * dropdown shows how a derived class fills the floating box. Only the popover sample keeps state
 * of its own, since PopoverMenu leaves it to its owner whether it is there.
 */
import { useState } from 'react'
import { ColorPalette } from '../../controls/ColorPalette.tsx'
import type { Gallery } from '../../gallery/gallery.ts'
import { DropdownList } from '../choices/DropdownList.tsx'
import { AriaMenuItem } from './AriaMenuItem.tsx'
import { Button, type ButtonType } from './Button.tsx'
import { ButtonDropdown } from './ButtonDropdown.tsx'
import { ButtonGroupDropdown } from './ButtonGroupDropdown.tsx'
import { DropdownButton } from './DropdownButton.tsx'
import { type DropdownOption, DropdownOptions } from './DropdownOptions.tsx'
import { FileButton } from './FileButton.tsx'
import { PopoverMenu } from './PopoverMenu.tsx'
import { placeDropdown } from './placeDropdown.ts'

const KINDS: [ButtonType, string][] = [
  [1, 'Deliver'],
  [2, 'Preview'],
  [3, 'Cancel'],
  [4, 'Options'],
]

/**
 * One list with a header, a shortcut, a disabled entry and a sub-menu. Insert has no action
 * because a click on it only unfolds its children. The shortcut is just drawn; nothing here binds
 * the key.
 */
const OPTIONS: DropdownOption[] = [
  { text: 'Card', header: true },
  { text: 'Duplicate', icon: 'p-icon-duplicate', action: 'duplicate', shortcut: 'Ctrl+D' },
  { text: 'Move up', icon: 'p-icon-angle-double-up', action: 'up' },
  { text: 'Move down', icon: 'p-icon-angle-double-down', action: 'down', enabled: () => false },
  {
    text: 'Insert',
    icon: 'p-icon-plus',
    children: [
      { text: 'Blank card', action: 'blank' },
      { text: 'Template', action: 'template' },
    ],
  },
  { text: 'Delete', icon: 'p-icon-trash-o', action: 'delete' },
]

/** How tools fill the dropdown with contents of their own. */
class PenDropdown extends DropdownButton<{ onColorDidClick: (color: string) => void }> {
  /**
   * Only the contents are replaced; the button, the placing and the closing stay with the base
   * class. The list of the DropdownList floats outside the dropdown, yet a press in it doesn't
   * close the dropdown, as the base class looks for such lists.
   */
  override renderDropdownContent() {
    return (
      <div className="gallery-pen">
        <DropdownList data={['Pen', 'Highlighter']} defaultValue="Pen" aria-label="Kind" />
        <ColorPalette onColorDidClick={this.props.onColorDidClick} />
      </div>
    )
  }
}

const gallery: Gallery = {
  // The disabled and the loading buttons log under names of their own, so a click that got through
  // would show. Both maps may use the same keys, as each array is keyed by itself.
  Button: ({ log }) => (
    <>
      {KINDS.map(([kind, text]) => (
        <Button key={kind} buttonType={kind} text={text} action={log('action')} onClick={log('onClick')} />
      ))}
      <Button buttonType={1} icon="caution" text="Delete" />
      <Button icon="p-icon-search" text="Search" />
      <Button buttonType={3} icon="p-icon-times" wrapperCls="mod-icon" tooltip="Close" />
      <Button icon="p-icon-plus" mod="round" tooltip="Add" />
      <Button icon="p-icon-photo" mod="stacked" text="Picture" />
      {KINDS.map(([kind, text]) => (
        <Button key={kind} buttonType={kind} text={text} disabled action={log('disabled')} />
      ))}
      <Button buttonType={1} text="Deliver" isLoading action={log('loading')} />
      <Button icon="p-icon-upload" text="Upload" isLoading />
      <Button text="Saved" isLoadingSuccess />
      <Button buttonType={3} text="Read more" useLinkStyles />
      <Button text="As wide as the page" mod="full" alignLeft />
    </>
  ),
  FileButton: ({ log }) => (
    <>
      <FileButton text="Choose a picture" onFileSelected={log('onFileSelected')} />
      <FileButton text="Not now" disabled onFileSelected={log('onFileSelected')} />
    </>
  ),
  // Only one of these is open at a time, for opening one closes the other. With disposedOnSelect
  // false a choice leaves the menu open, but a press outside still closes it. The log gets the
  // action alone: Blank card logs 'blank'.
  DropdownButton: ({ log }) => (
    <>
      <DropdownButton
        title="Card"
        hasCaret
        buttonCls="button-secondary"
        options={OPTIONS}
        onClick={log('onClick')}
        onSelect={({ action }) => log('onSelect')(action)}
      />
      <DropdownButton
        title="Stays open"
        hasCaret
        buttonCls="button-secondary"
        disposedOnSelect={false}
        preferSideAlign
        options={OPTIONS}
        onSelect={({ action }) => log('onSelect')(action)}
      />
      <PenDropdown
        title="Pen"
        hasCaret
        buttonCls="button-secondary"
        disposedOnSelect={false}
        onColorDidClick={log('onColorDidClick')}
      />
      <DropdownButton title="Disabled" hasCaret buttonCls="button-secondary" disabled options={OPTIONS} />
    </>
  ),
  // Only the index is logged, since the item is a whole React element: Modified Date gives 1, and
  // its row is then marked when the menu opens again.
  ButtonDropdown: ({ log }) => (
    <ButtonDropdown
      title="Sort By"
      icon="p-icon-unsorted"
      buttonType={4}
      alignRight
      highlightPreviousSelectedItem
      onSelectedItem={(_, index) => log('onSelectedItem')(index)}
      menuItems={[
        <AriaMenuItem key="name" text="Name" handler={log('name')} />,
        <AriaMenuItem key="date" text="Modified Date" icon="p-icon-check" handler={log('date')} />,
        <AriaMenuItem key="size" text="Size" disabled handler={log('size')} />,
      ]}
    />
  ),
  // These options have no action, so the text is logged instead. The second button has no options
  // and just logs its click.
  ButtonGroupDropdown: ({ log }) => (
    <>
      <ButtonGroupDropdown
        title="Download for Windows"
        iconCls="p-icon-download"
        buttonCls="button-primary"
        hasCaret
        trackingEventId="download"
        trackingMetadata={{ 'data-platform': 'windows' }}
        options={[{ text: '64 bit' }, { text: '32 bit' }]}
        onSelect={({ text }) => log('onSelect')(text)}
      />
      <ButtonGroupDropdown title="Download at once" buttonCls="button-secondary" onClick={log('onClick')} />
    </>
  ),
  AriaMenuItem: ({ log }) => (
    <>
      <AriaMenuItem text="Rename" icon="p-icon-pencil" handler={log('handler')} />
      <AriaMenuItem text="Disabled" disabled handler={log('disabled')} />
    </>
  ),
  // Without a PopoverMenu around it the list stands in the page, and nothing closes after a
  // choice.
  DropdownOptions: ({ log }) => (
    <DropdownOptions options={OPTIONS} onSelect={({ action }) => log('onSelect')(action)} />
  ),
  // A named function with a capital letter, as it uses a hook and so must run as a component.
  PopoverMenu: function PopoverMenuSample({ log }) {
    // Holds the pressed button and also says whether the menu is there; null means closed.
    const [anchor, setAnchor] = useState<Element | null>(null)
    // A choice and PopoverMenu's own closing both end here, so both are logged as onClose.
    const handleClose = () => {
      log('onClose')()
      setAnchor(null)
    }
    return (
      <>
        <Button text="Open" action={(event) => setAnchor(event.currentTarget)} />
        {anchor && (
          <PopoverMenu anchor={() => anchor.getBoundingClientRect()} place={placeDropdown} onClose={handleClose}>
            <DropdownOptions options={OPTIONS} onSelect={handleClose} />
          </PopoverMenu>
        )}
      </>
    )
  },
}

export default gallery
