/*
 * Lets the user choose the language for handwriting from a fixed set of locales. usePreferences
 * supplies the current choice and the way to change it, useLanguagePacks the installed packs and
 * the progress of a download. Each render combines both into the rows of the list, and choosing a
 * language may first have to install its pack.
 */
import { i18n } from '#common/shell/i18n.ts'
import { BUILT_IN_LOCALES, DEFAULT_LOCALE, LOCALES_NEEDING_PACK } from '#common/shell/recognition/locales.ts'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { Loading } from '../../components/overlays/Loading.tsx'
import { Panel } from '../../components/panel/Panel.tsx'
import { type Language, LanguageList } from './LanguageList.tsx'
import { useLanguagePacks } from './useLanguagePacks.ts'
import { type PreferencesPanelProps, usePreferences } from './usePreferences.ts'

/**
 * Written with an underscore, as the preference keeps them, and listed in this order.
 */
const supportedLocales =
  'ar cs_CZ da_DK de_DE en_US el_GR es_ES fi_FI fr_FR hu_HU it_IT lv_LV ms_MY no_NO nl_NL pl_PL pt_PT ru_RU sv_SE th_TH tr_TR vi_VN zh_CN zh_TW'.split(
    ' ',
  )

/** The language in which the whiteboard reads handwriting. */
export function LanguagePanel({ panelSize = '', onBackClick, onPreferencesChange }: PreferencesPanelProps) {
  const [{ hwrLanguage = DEFAULT_LOCALE }, change] = usePreferences(onPreferencesChange)
  const { installed, hasServer, share, failed, install } = useLanguagePacks()
  const texts = i18n.components.panels.MenuList.language
  // A locale that needs no pack isn't missing, even if none is installed for it.
  const isMissing = (code: string) => LOCALES_NEEDING_PACK.includes(code) && !installed.includes(code)

  const describe = (code: string): Language => {
    const isInstalled = installed.includes(code)
    // Shown only while no pack is installed: a missing one can be downloaded or, without a server,
    // not be had at all.
    const lack = isMissing(code) ? (hasServer ? texts.needsDownload : texts.noPacks) : texts.withoutAccents
    const download = isInstalled ? texts.downloadAgain : texts.download
    return {
      code,
      name: ownName(code),
      selected: code === hwrLanguage,
      disabled: isMissing(code) && !hasServer,
      note: isInstalled ? undefined : lack,
      error: code === failed ? texts.failed : undefined,
      download: hasServer && !BUILT_IN_LOCALES.includes(code) ? download : undefined,
    }
  }
  const handleSelect = async ({ code }: Language) => {
    // Installs only what is missing. If that fails, the earlier choice stays.
    if (!isMissing(code) || (await install(code))) await change('hwrLanguage', code)
  }
  // The share is a fraction, so 0.42 reads as 42 percent; at 0 the text stands without a number.
  const percent = new Intl.NumberFormat(formatLocale(), { style: 'percent' })
  return (
    <Panel
      title={i18n.components.panels.MenuList.menu.language}
      panelSize={panelSize}
      buttons={[{ icon: 'angle-left', action: () => onBackClick?.() }]}
    >
      <LanguageList
        languages={supportedLocales.map(describe)}
        onLanguageSelect={handleSelect}
        onLanguageDownload={({ code }) => install(code)}
      />
      {share !== undefined && <Loading text={`${texts.downloading} ${share ? percent.format(share) : ''}`} />}
    </Panel>
  )
}

/** As those who write in it call it, for example "Deutsch". */
function ownName(code: string): string {
  const tag = code.replace('_', '-')
  // The country tells only the two ways of writing Chinese apart.
  const language = tag.startsWith('zh') ? tag : tag.slice(0, 2)
  // Asks for the name in the language itself: de_DE becomes de-DE, then de, then Deutsch. Without
  // a name the code is shown.
  const name = new Intl.DisplayNames([tag], { type: 'language' }).of(language) ?? code
  // Some languages write their names in lower case: français becomes Français. The tag matters for
  // the capital, as Turkish turns i into İ.
  return name.charAt(0).toLocaleUpperCase(tag) + name.slice(1)
}
