import { Panel } from '../../components/panel/Panel.tsx'
import { i18n } from '../../services/i18n.ts'
import { type Language, LanguageList } from './LanguageList.tsx'
import { type PreferencesPanelProps, usePreferences } from './usePreferences.ts'

const supportedLocales =
  'ar cs_CZ da_DK de_DE en_US el_GR es_ES fi_FI fr_FR hu_HU it_IT lv_LV ms_MY no_NO nl_NL pl_PL pt_PT ru_RU sv_SE th_TH tr_TR vi_VN zh_CN zh_TW'.split(
    ' ',
  )

/** The language in which the whiteboard reads handwriting. */
export function LanguagePanel({ panelSize = '', onBackClick, onPreferencesChange }: PreferencesPanelProps) {
  const [{ hwrLanguage = 'en_US' }, change] = usePreferences(onPreferencesChange)
  const languages = supportedLocales.map(
    (code): Language => ({ code, name: ownName(code), selected: code === hwrLanguage, disabled: false }),
  )
  return (
    <Panel
      title={i18n.components.panels.MenuList.menu.language}
      panelSize={panelSize}
      buttons={[{ icon: 'angle-left', action: () => onBackClick?.() }]}
    >
      <LanguageList languages={languages} onLanguageSelect={({ code }) => change('hwrLanguage', code)} />
    </Panel>
  )
}

/** As those who write in it call it, for example "Deutsch". */
function ownName(code: string): string {
  const tag = code.replace('_', '-')
  // The country tells only the two ways of writing Chinese apart.
  const language = tag.startsWith('zh') ? tag : tag.slice(0, 2)
  const name = new Intl.DisplayNames([tag], { type: 'language' }).of(language) ?? code
  return name.charAt(0).toLocaleUpperCase(tag) + name.slice(1)
}
