/** A failure that callers tell apart by its code, in main and in the pages alike. */
export class ServiceFailure extends Error {
  readonly errorCode: string

  constructor(errorCode: string, message = errorCode, cause?: unknown) {
    super(message, { cause })
    this.errorCode = errorCode
  }
}
