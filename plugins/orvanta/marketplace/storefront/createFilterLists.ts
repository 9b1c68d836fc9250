/*
 * Builds the options of the storefront's filters from the back-end's records and codes and from
 * fixed lists. Records with names of their own pass through `translated`, while bare codes become
 * options through `ownOption`, with titles from the page's language. `listOf` then stamps the
 * filter's type on each option, so that a click on one can tell which filter it belongs to.
 */
import { builtInName } from '#foundation/locale/builtInName.ts'
import { formatLocale } from '#foundation/locale/formatLocale.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { RefCode } from '#foundation/services/RefCodeService.ts'
import type { Subject } from '#foundation/services/ReferenceDataService.ts'
import { FILTER_TYPE, type FilterType } from './FILTER_TYPE.ts'
import { STOREFRONT_CONSTANTS } from './STOREFRONT_CONSTANTS.ts'
import { typeLabelOf } from './typeLabelOf.ts'

export interface FilterOption {
  id: string | number
  title?: string
  /** Some records of the back-end carry this in the place of a title. */
  name?: string
  filterType: FilterType
  resourceType?: string
  /** The part of its set that a standard belongs to. */
  section?: string
}

export interface FilterList {
  data: FilterOption[]
  type: FilterType
}

export type FilterLists = Record<FilterType, FilterList>

export interface FilterSources {
  gradeLevels: readonly RefCode[]
  subjects: readonly Subject[]
  objectTypes: readonly string[]
  languages: readonly RefCode[]
  priceTypes: readonly string[]
}

/** The options of every filter that the storefront offers. */
export function createFilterLists(sources: FilterSources): FilterLists {
  const { priceTypes, publisherTypes } = lang.storefront.searchFilters
  const { TEACHERS, PUBLISHERS } = STOREFRONT_CONSTANTS.FILTER_ARGS
  // Matched to `sources.priceTypes` by position, so the codes must come in this order: free, paid,
  // subscription. A fourth code would get an empty title.
  const priceTitles = [priceTypes.free, priceTypes.paid, priceTypes.subscription]
  return {
    gradeLevels: listOf(FILTER_TYPE.GRADE, sources.gradeLevels.map(translated)),
    subjects: listOf(FILTER_TYPE.SUBJECT, sources.subjects.map(translated)),
    resourceTypes: listOf(
      FILTER_TYPE.RESOURCE,
      sources.objectTypes.map((code) => ownOption(code, typeLabelOf(code))),
    ),
    priceTypes: listOf(
      FILTER_TYPE.PRICE,
      sources.priceTypes.map((id, index) => ownOption(id, toTitleCase(priceTitles[index]))),
    ),
    languages: listOf(FILTER_TYPE.LANGUAGE, sources.languages.map(translated)),
    publisherTypes: listOf(FILTER_TYPE.PUBLISHER, [
      ownOption(TEACHERS, toTitleCase(publisherTypes.teachers)),
      ownOption(PUBLISHERS, toTitleCase(publisherTypes.publishers)),
    ]),
    ratings: listOf(
      FILTER_TYPE.RATING,
      [4, 3, 2, 1].map((id) => ({ id, title: '★'.repeat(id), resourceType: FILTER_TYPE.RATING })),
    ),
    // The storefront adds the standards that are searched for.
    standards: listOf(FILTER_TYPE.STANDARDS, []),
  }
}

/** Filters are sent by their ids, so their names can be the page's. */
function translated<Option extends { title?: string; name?: string }>(option: Option): Option {
  const { title, name } = option
  // A missing or empty title or name adds no key, so a record that has only a name doesn't gain a
  // title.
  return { ...option, ...(title && { title: builtInName(title) }), ...(name && { name: builtInName(name) }) }
}

/**
 * Turns "FREE_items" into "Free Items". A word runs up to the next space, so "co-op" becomes
 * "Co-op"; a missing text gives an empty one.
 */
function toTitleCase(text = ''): string {
  return text
    .replaceAll('_', ' ')
    .replace(
      /[\p{L}\p{N}_]\S*/gu,
      (word) => word.charAt(0).toLocaleUpperCase(formatLocale()) + word.slice(1).toLocaleLowerCase(formatLocale()),
    )
}

/**
 * Copies each option, so the records of the back-end stay untouched.
 */
function listOf(type: FilterType, options: readonly Omit<FilterOption, 'filterType'>[]): FilterList {
  return { type, data: options.map((option) => ({ ...option, filterType: type })) }
}

/**
 * The code serves as both id and `resourceType`.
 */
const ownOption = (id: string, title?: string) => ({ id, title, resourceType: id })
