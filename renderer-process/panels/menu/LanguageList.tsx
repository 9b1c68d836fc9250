import clsx from 'clsx'

export interface Language {
  /** Locale code of the recognition. */
  code: string
  name: string
  selected: boolean
  disabled: boolean
}

export interface LanguageListProps {
  languages?: Language[]
  onLanguageSelect?: (language: Language) => unknown
}

export function LanguageList({ languages = [], onLanguageSelect }: LanguageListProps) {
  return (
    <ul className="menu-rows">
      {languages.map((language) => (
        <LanguageListItem key={language.code} language={language} onClick={onLanguageSelect} />
      ))}
    </ul>
  )
}

export interface LanguageListItemProps {
  language: Language
  onClick?: (language: Language) => unknown
}

export function LanguageListItem({ language, onClick }: LanguageListItemProps) {
  const { code, name, selected, disabled } = language
  return (
    <li className={clsx('language-row', { disabled })}>
      <label className="checkbox-column" lang={code.replace('_', '-')}>
        <input type="checkbox" checked={selected} disabled={disabled} onChange={() => onClick?.(language)} />
        {name}
      </label>
    </li>
  )
}
