// Kept for its names: nothing in the product uses this file.

export { decodeLang } from './decodeLang.ts'
export { FormatCurrency, type FormatCurrencyProps } from './FormatCurrency.tsx'
export { type CountPair, getSentence } from './getSentence.ts'
export { initializeLocale } from './initializeLocale.ts'
export { LocaleStore } from './LocaleStore.ts'
export { Localization, Localization as default } from './Localization.ts'
export { lang } from './lang.ts'
export { MessageKeys, type MessageParams } from './MessageKeys.ts'
export { StringFormatter, stringFormat } from './StringFormatter.ts'
export { translateOptionOrder } from './translateOptionOrder.ts'
