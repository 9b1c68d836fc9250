/*
 * Lists the stock pictures in a panel whose two actions apply the choice or close it. A click on a
 * picture only reports it, and the caller passes it back as `selectedId`; applying is a separate
 * step.
 */
import { useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { PanelContainer } from '#ui-kit/elements/lists/PanelContainer.tsx'
import { takeFocus } from '#ui-kit/focus/takeFocus.ts'
import { type BadgeImage, BadgeImageCatalog } from './BadgeImageCatalog.ts'
import { BadgeImageList } from './BadgeImageList.tsx'

interface BadgeImageSelectPanelProps {
  /** The picture that the designer is trying out. */
  selectedId?: string
  onImageSelect: (image: BadgeImage) => void
  onApply: () => void
  onClose: () => void
}

/** The stock pictures for a badge. They take the focus, and give it back: the button that opens them is then off. */
export function BadgeImageSelectPanel({ selectedId, onImageSelect, onApply, onClose }: BadgeImageSelectPanelProps) {
  const { panelTitle, selectLabel, cancelLabel } = lang.badge.builder.imageSelect
  const names: Record<string, string> = lang.badge.builder.imageSelect.names
  // A picture without a translated name is called by its id.
  const images = BadgeImageCatalog.getBadgeIcons().map((image) => ({ ...image, name: names[image.id] ?? image.id }))
  const list = useRef<HTMLDivElement>(null)
  // What `takeFocus` returns serves as the cleanup that gives the focus back. The empty dependency
  // list keeps this to opening and closing; otherwise each choice would move the focus to the
  // first picture again. The list must hold at least one button.
  useEffect(() => takeFocus(list.current!, list.current!.querySelector('button')!), [])
  const actions = [
    { action: 'select', text: selectLabel, icon: 'p-icon-check', enabled: () => selectedId !== undefined },
    { action: 'close', text: cancelLabel },
  ]
  return (
    <PanelContainer
      className="badge-image-select-panel ov-badge-pane"
      title={panelTitle}
      actions={actions}
      onActionDidClick={(_, { action }) => (action === 'select' ? onApply() : onClose())}
    >
      <div ref={list}>
        <BadgeImageList images={images} selectedId={selectedId} onSelect={onImageSelect} />
      </div>
    </PanelContainer>
  )
}
