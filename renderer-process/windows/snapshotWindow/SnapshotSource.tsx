/*
 * Lists the given windows as buttons with picture and name, and hands the picked one back whole
 * through `onSelect`. It keeps no state: closing the modal only calls `onCancel`.
 */
import { i18n } from '#common/shell/i18n.ts'
import type { CaptureSource } from '#host/main/types.ts'
import { ShellModal } from '../../components/overlays/ShellModal.tsx'

interface SnapshotSourceProps {
  sources: CaptureSource[]
  onSelect(source: CaptureSource): void
  onCancel(): void
}

/** Pictures of one colour are shorter: such a window has nothing to show yet. */
const minPictureLength = 1000

/** The open windows, to pick one. */
export function SnapshotSource({ sources, onSelect, onCancel }: SnapshotSourceProps) {
  // Drops entries named exactly "Error" and those whose picture string has 1000 characters or
  // fewer: 1000 is out, 1001 stays. The text for an empty list depends on what is left here, not
  // on `sources`.
  const shown = sources.filter(({ name, thumbnail }) => name !== 'Error' && thumbnail.length > minPictureLength)
  const texts = i18n.components.panels.Screenshot
  return (
    <ShellModal headerText={texts.sendWindow} isFullScreen onCancel={onCancel}>
      {shown.length === 0 && <p>{texts.noWindow}</p>}
      <ul className="snapshot-sources">
        {shown.map((source) => (
          <li key={source.id}>
            <button type="button" title={source.name} onClick={() => onSelect(source)}>
              <img src={source.thumbnail} alt={source.name} />
              <span className="ov-cut">{source.name}</span>
            </button>
          </li>
        ))}
      </ul>
    </ShellModal>
  )
}
