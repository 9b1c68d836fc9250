/*
 * Renders languages as rows with a checkbox, a name and, where given, a note, a download button
 * and an error. The rows keep no state: each gets one Language and hands the same object back when
 * it is clicked, so the caller decides what is ticked or disabled.
 */
import clsx from 'clsx'
import { ShellButton } from '../../components/ShellButton.tsx'

export interface Language {
  /** Locale code of the recognition. */
  code: string
  name: string
  /**
   * The list doesn't see to it that just one language is selected; that is up to the caller.
   */
  selected: boolean
  /**
   * Blocks the checkbox but not the download button, which depends on download alone.
   */
  disabled: boolean
  /** What it lacks, or why it can't be chosen. */
  note?: string
  error?: string
  /** The name of the button that gets its pack, where there is one. */
  download?: string
}

export interface LanguageListProps {
  languages?: Language[]
  /**
   * Also called for a row that is ticked already, as a click on its box is a change, too.
   */
  onLanguageSelect?: (language: Language) => unknown
  onLanguageDownload?: (language: Language) => unknown
}

export function LanguageList({ languages = [], onLanguageSelect, onLanguageDownload }: LanguageListProps) {
  return (
    <ul className="menu-rows">
      {languages.map((language) => (
        <LanguageListItem
          key={language.code}
          language={language}
          onClick={onLanguageSelect}
          onDownload={onLanguageDownload}
        />
      ))}
    </ul>
  )
}

export interface LanguageListItemProps {
  language: Language
  onClick?: (language: Language) => unknown
  onDownload?: (language: Language) => unknown
}

export function LanguageListItem({ language, onClick, onDownload }: LanguageListItemProps) {
  // The code goes back to the caller with its underscore; only the lang attribute needs a hyphen,
  // so cs_CZ becomes cs-CZ there.
  const { code, name, selected, disabled, note, error, download } = language
  return (
    <li className={clsx('language-row', { disabled })}>
      <label className="checkbox-column">
        <input type="checkbox" checked={selected} disabled={disabled} onChange={() => onClick?.(language)} />
        <span className="language-row__texts">
          <span lang={code.replace('_', '-')}>{name}</span>
          {note && <small> {note}</small>}
        </span>
      </label>
      {download && (
        <ShellButton
          type={3}
          icon="p-icon-download"
          wrapperCls="mod-icon"
          tooltip={`${download}: ${name}`}
          action={() => onDownload?.(language)}
        />
      )}
      {error && (
        <p className="language-row__error" role="alert">
          {error}
        </p>
      )}
    </li>
  )
}
