/*
 * Draws a section's header row in the full tree, with its title edited in place and its question
 * count. Title and expansion go straight to the store, while the properties and a deletion first
 * open a dialog through `page.show`. It is an observer because the tree item carries only the
 * entry, and the title and count are read from that here.
 */
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { EditableTitle } from '#ui-kit/elements/builder-header/EditableTitle.tsx'
import { ActionMenu } from '#ui-kit/elements/buttons/ActionMenu.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { SectionEntry } from '../store/SectionEntry.ts'
import { Grip, type RowProps } from './BuilderTree.tsx'
import { countText } from './countText.ts'
import { SectionCard } from './SectionCard.tsx'

export const SectionTreeNode = observer(function SectionTreeNode({
  node: section,
  page,
  ...drag
}: RowProps<SectionEntry>) {
  const { store } = page
  const { menuItems, sectionPropertiesModal, sectionHeader, counts } = lang.assessmentBuilder
  // In a lesson this menu isn't shown, so a section can be neither duplicated nor deleted there.
  // Elsewhere deletion needs at least two sections, which keeps the last one.
  const menu = [
    { text: menuItems.duplicate, icon: 'p-icon-duplicate', run: () => store.duplicateNode(section) },
    {
      text: menuItems.delete,
      icon: 'p-icon-trash-o',
      disabled: store.sections.length < 2,
      // `nodes` is a list because the same dialog also deletes questions, of which several can be
      // ticked.
      run: () => page.show({ kind: 'delete', nodes: [section] }),
    },
  ]
  // The title is trimmed on its way to the store: " Unit 1 " is saved as "Unit 1", and blanks
  // alone as an empty title, which the summary then lists as untitled.
  return (
    <div className={clsx('ab-row list-item section-header', drag.isDragging && 'mod-dragged')}>
      <Grip {...drag} />
      <Button
        buttonType={3}
        icon={section.expanded ? 'p-icon-caret-down' : 'p-icon-caret-right'}
        tooltip={section.expanded ? sectionHeader.collapse : sectionHeader.expand}
        action={() => store.toggleSection(section)}
      />
      {section.cardData && <SectionCard card={section.cardData} />}
      <div className="ov-grow">
        <EditableTitle
          title={section.record.title}
          placeholderTxt={lang.assessmentBuilder.sectionHeader.untitled}
          canEditTitle
          isPart
          maxLength={500}
          usePlaceholderWhenEmpty
          onTitleDidChange={(title) => store.saveSectionProperties(section, { title: title.trim() })}
        />
      </div>
      <span className="ab-row__count">{countText(section.questionCount, counts.questions)}</span>
      <Button
        buttonType={3}
        icon="p-icon-gear"
        tooltip={sectionPropertiesModal.title}
        action={() => page.show({ kind: 'sectionProperties', section })}
      />
      {!store.isLBA && <ActionMenu label={sectionHeader.options} items={menu} />}
    </div>
  )
})
