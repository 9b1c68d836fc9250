/*
 * Draws one attached standard as a chip whose code opens the details, with a cross if the owner
 * allows removal. A standard that comes with its code is drawn at once; one known only by its id
 * is looked up first.
 */
import { lang } from '#foundation/locale/lang.ts'
import { StringFormatter } from '#foundation/locale/StringFormatter.ts'
import type { StandardItem } from '#foundation/records/Standard.ts'
import { StandardsService } from '#foundation/services/StandardsService.ts'
import { type ReferenceList, useReferenceList } from '../useReferenceList.ts'

/** A remembered search knows only the ids of its standards. */
export type PickedStandard = Partial<StandardItem> & { id: string }

interface StandardChipProps {
  standard: PickedStandard
  onOpen: () => void
  /** Left out, the standard can't be removed. */
  onRemove?: () => void
}

/**
 * The hook deals in lists, so the single standard is wrapped in a list of one, which may hold
 * undefined.
 */
const LOOK_UP: ReferenceList<StandardItem | undefined> = {
  source: async (id = '') => [await StandardsService.getStandard(id)],
  needsContext: true,
}

/** A standard's code, which opens its details, and a cross. */
export function StandardChip({ standard, onOpen, onRemove }: StandardChipProps) {
  // No context means no request, so a chip that has its code asks nothing.
  const { items } = useReferenceList(LOOK_UP, standard.code ? undefined : standard.id)
  // Until the answer comes, or if it is undefined, the given standard is shown with an ellipsis
  // for its code, also in the buttons' labels.
  const { code = '…', standardText } = items[0] ?? standard
  const { details, remove } = lang.standards.input
  return (
    <li className="ov-chip ov-standard-chip">
      <button type="button" aria-label={StringFormatter.format(details, code)} title={standardText} onClick={onOpen}>
        {code}
      </button>
      {onRemove && (
        <button type="button" aria-label={StringFormatter.format(remove, code)} onClick={onRemove}>
          <span className="p-icon-times" aria-hidden="true" />
        </button>
      )}
    </li>
  )
}
