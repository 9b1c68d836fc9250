import { lang } from '#foundation/locale/lang.ts'
import { download } from '#foundation/rest/download.ts'

interface PreviewMessageProps {
  icon: string
  text: string
  /** Where the file that can't be shown is offered for download. */
  fileUrl?: string
}

/** What stands in a preview where there is nothing to show. */
export function PreviewMessage({ icon, text, fileUrl }: PreviewMessageProps) {
  return (
    <div className="empty-state small ov-preview-message">
      <span className={icon} aria-hidden />
      <p>{text}</p>
      {fileUrl && /^(https?:)?\//.test(fileUrl) && (
        <a
          className="button button-secondary"
          href={fileUrl}
          target="_blank"
          rel="noopener"
          download
          onClick={(event) => {
            event.preventDefault()
            void download(fileUrl)
          }}
        >
          <span className="p-icon-download" aria-hidden />
          {lang.drive.details.actions.download}
        </a>
      )}
    </div>
  )
}
