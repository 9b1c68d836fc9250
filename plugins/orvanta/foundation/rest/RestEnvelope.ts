/** What every answer of the back-end is wrapped in. The keys are paths into the texts, plain codes or ready texts. */
export interface RestEnvelope<Data = unknown> {
  data?: Data
  errorMsgKeys?: string[]
  warnMsgKeys?: string[]
  infoMsgKeys?: string[]
  /** By the name of a form's field. */
  fieldLevelErrorMsgKeys?: FieldMessages | FieldMessages[]
  /** Paged answers tell these beside their data. */
  totalPages?: number
  totalElements?: number
  currentPageNumber?: number
  firstPage?: boolean
  lastPage?: boolean
  hasPreviousPage?: boolean
  hasNextPage?: boolean
}

export type FieldMessages = Record<string, string | string[]>
