export const DEFAULT_LOCALE = 'en_US'

/** Those whose packs can be downloaded. */
export const SUPPORTED_LOCALES = [
  ...['ar', 'cs_CZ', 'da_DK', 'de_DE', 'el_GR', 'en_GB', 'es_ES', 'fi_FI', 'fr_FR', 'hu_HU', 'it_IT', 'lv_LV'],
  ...['ms_MY', 'nl_NL', 'no_NO', 'pl_PL', 'pt_PT', 'ru_RU', 'sv_SE', 'th_TH', 'tr_TR', 'vi_VN', 'zh_CN', 'zh_TW'],
]

/** The model that comes with the application knows all their characters. */
export const BUILT_IN_LOCALES = [DEFAULT_LOCALE, 'en_GB', 'ms_MY', 'zh_CN']

/** It knows too few of theirs. The remaining languages it reads without their accents. */
export const LOCALES_NEEDING_PACK = ['ar', 'el_GR', 'ru_RU', 'th_TH', 'zh_TW']

/** The recognition folder, from the application's data folder on. */
export const PLUGIN_FOLDER = 'plugins'
export const HWR_PLUGIN_NAME = 'hwr'
