/*
 * Shows the menu of one card beside the element that opened it. `cardMenu` works out the entries
 * from the card, the facts passed through as props and whether this user may assess, which takes
 * both a staff role and the permission.
 */
import { PERMISSION_CODES } from '#foundation/constants/PERMISSION_CODES.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { Card } from '#lesson/model/Lesson.ts'
import { DropdownOptions } from '#ui-kit/elements/buttons/DropdownOptions.tsx'
import { type CarouselAction, cardMenu, type MenuFacts } from './cardMenu.ts'
import { FloatingMenu } from './FloatingMenu.tsx'

interface CardContextMenuProps extends MenuFacts {
  item: Card
  target: HTMLElement
  onSelect: (card: Card, action: CarouselAction) => unknown
  onClose: () => void
}

export function CardContextMenu({ item, target, onSelect, onClose, ...facts }: CardContextMenuProps) {
  const mayAssess = UserStore.isStaff() && UserStore.hasPermission(PERMISSION_CODES.ASSESSMENT_ACCESS)
  return (
    <FloatingMenu className="context-menu lesson-carousel-menu" target={target} onClose={onClose}>
      <DropdownOptions
        className="card-context-menu-options"
        options={cardMenu(item, { ...facts, mayAssess })}
        onSelect={({ action }) => {
          // Closes first, so an action that changes the carousel's state doesn't run under an open
          // menu.
          onClose()
          onSelect(item, action as CarouselAction)
        }}
      />
    </FloatingMenu>
  )
}
