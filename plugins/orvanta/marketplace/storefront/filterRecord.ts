import { FILTER_TYPE, type FilterType } from './FILTER_TYPE.ts'

export type OptionId = string | number

/** The ids of the chosen options of each filter. */
export type Choices = Record<FilterType, OptionId[]>

export interface Criteria {
  searchString: string
  choices: Choices
}

/** The criteria that an address holds. What is missing or of another kind counts as not chosen. */
export function readFilterRecord(value: unknown): Criteria {
  const record: Record<string, unknown> = typeof value === 'object' && value !== null ? { ...value } : {}
  const listOf = (type: FilterType) => {
    const ids = record[type]
    const kind = type === FILTER_TYPE.RATING ? 'number' : 'string'
    return Array.isArray(ids) ? [...new Set(ids)].filter((id) => typeof id === kind) : []
  }
  return {
    searchString: typeof record.searchString === 'string' ? decodeSearchText(record.searchString) : '',
    choices: Object.fromEntries(Object.values(FILTER_TYPE).map((type) => [type, listOf(type)])) as Choices,
  }
}

/** The criteria as an address holds them; null when nothing is chosen. */
export function toFilterRecord({ searchString, choices }: Criteria): object | null {
  const members = Object.entries({ searchString: encodeSearchText(searchString), ...choices })
  const filled = members.filter(([, value]) => value.length > 0)
  return filled.length > 0 ? Object.fromEntries(filled) : null
}

/**
 * "/" and "=" part the segments of a route. A segment is also decoded once before it is read as JSON, so what would then
 * break the JSON or the second decoding is encoded twice.
 */
export function encodeSearchText(text: string): string {
  return encodeURIComponent(text).replace(/%(22|25|5C|[01][\dA-F])/g, '%25$1')
}

function decodeSearchText(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
