/** The form of every answer: clients read `data` on success and the keys on a refusal. */
export interface Envelope {
  data: unknown
  errorMsgKeys: string[]
  warnMsgKeys: string[]
  infoMsgKeys: string[]
  fieldLevelErrorMsgKeys: Record<string, string>[]
  [beside: string]: unknown
}

/** An answer that carries more than data: message keys or fields beside `data`. */
export class Answer {
  readonly envelope: Envelope

  constructor(data: unknown, beside: Record<string, unknown>) {
    this.envelope = envelope(data, beside)
  }
}

export function envelope(data: unknown, beside: Record<string, unknown> = {}): Envelope {
  return {
    data: data ?? null,
    errorMsgKeys: [],
    warnMsgKeys: [],
    infoMsgKeys: [],
    fieldLevelErrorMsgKeys: [],
    ...beside,
  }
}

/** Answers `data` with further fields beside it, such as `infoMsgKeys` or what a client reads at the top level. */
export function answer(data: unknown, beside: Record<string, unknown> = {}): Answer {
  return new Answer(data, beside)
}

/** Answers one page of a longer list. Pages count from 0. */
export function page(items: unknown[], { pageNumber, pageSize }: PagePlace, total: number): Answer {
  const totalPages = Math.ceil(total / Math.max(1, pageSize))
  return new Answer(items, {
    totalElements: total,
    totalPages,
    currentPageNumber: pageNumber,
    firstPage: pageNumber === 0,
    lastPage: pageNumber >= totalPages - 1,
    hasPreviousPage: pageNumber > 0 && totalPages > 0,
    hasNextPage: pageNumber < totalPages - 1,
  })
}

export interface PagePlace {
  pageNumber: number
  pageSize: number
}
