/*
 * Shows the pane where a teacher writes an optional reason and then picks the badge to award. It
 * holds no state of its own: the reason, the list of badges and the busy flag are read from the
 * shared BadgingStore, and edits go back through its set method. Pressing a badge calls the store,
 * which takes the recipients from its current selection. After a successful award the store clears
 * the reason and hides this pane, while a refusal leaves both as they are, so that the teacher can
 * try again.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { BadgePicture, PointsMark } from '#classes/leaderboard/badgeParts.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { LONGEST_REASON } from '#tenant-server/contract/badges.ts'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { PanelContainer } from '#ui-kit/elements/lists/PanelContainer.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { takeFocus } from '#ui-kit/focus/takeFocus.ts'
import type { BadgingStore } from './BadgingStore.ts'

/** A reason, and the badges. A press on one awards it. */
export const BadgingPanel = observer(function BadgingPanel({ store }: { store: BadgingStore }) {
  const texts = lang.badge.badgePanel
  // The frame can take focus from code because of its tabIndex of -1, which also keeps it out of
  // the tab order.
  const frame = useRef<HTMLDivElement>(null)
  // Not the field: a board's keyboard would cover the badges.
  useEffect(() => takeFocus(frame.current!), [])
  // The badge buttons stay enabled while an award is under way, since aria-busy only describes the
  // state. It is the store that ignores a second press until the first has ended.
  return (
    <div ref={frame} className="ov-badging__panel" tabIndex={-1} aria-busy={store.isBusy}>
      <PanelContainer
        className="ov-badge-pane"
        title={texts.title}
        actions={[{ action: 'close', text: texts.cancel }]}
        onActionDidClick={() => store.set({ badgePanelVisible: false })}
      >
        <TextField
          isMultiline
          label={texts.reasonFormTitle}
          placeholder={texts.reasonPlaceholder}
          maxLength={LONGEST_REASON}
          value={store.reason}
          onChange={(reason) => store.set({ reason })}
        />
        {store.badgeList.length === 0 ? (
          <EmptyState
            wrapperCls="p-icon-trophy"
            title={texts.emptyBadgesTitle}
            description={texts.emptyBadgesDescription}
          />
        ) : (
          <ul className="ov-badging__tiles user-badge">
            {store.badgeList.map((badge) => (
              <li key={badge.id}>
                <button
                  type="button"
                  className="ov-badging__tile"
                  title={badge.name}
                  onClick={() => store.handleBadgeDidAssign(badge)}
                >
                  <b className="object-title" dir="auto">
                    {badge.name}
                  </b>
                  <BadgePicture address={badge.badgeImageData} />
                  <PointsMark points={badge.points} />
                </button>
              </li>
            ))}
          </ul>
        )}
      </PanelContainer>
    </div>
  )
})
