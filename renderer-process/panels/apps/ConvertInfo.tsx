/*
 * Fills a modal with an introductory text and one row per convertible format, and passes `onClose`
 * on as the modal's cancel handler.
 */
import { i18n } from '#common/shell/i18n.ts'
import { ShellModal } from '../../components/overlays/ShellModal.tsx'

/** Tells which files can become lessons. */
export function ConvertInfo({ onClose }: { onClose: () => unknown }) {
  const { header, bodyText, flipchart, smartNotebook, adobePdf } = i18n.components.panels.Apps.convertInfo
  // Each pair is a label and its icon class. The class also serves as React key, so two rows can't
  // share an icon.
  const rows = [
    [flipchart, 'p-icon-flipchart'],
    [smartNotebook, 'p-icon-smartnotebook'],
    [adobePdf, 'p-icon-file-pdf-o'],
  ]
  return (
    <ShellModal hasOverlay headerText={header} onCancel={onClose}>
      <p>{bodyText}</p>
      <ul className="convert-info">
        {rows.map(([text, icon]) => (
          <li key={icon}>
            <span className={icon} aria-hidden="true" />
            {text}
          </li>
        ))}
      </ul>
    </ShellModal>
  )
}
