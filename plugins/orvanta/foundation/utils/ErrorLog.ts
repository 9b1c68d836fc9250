/** Where the web application reports what went wrong without a teacher having to know. */
export const ErrorLog = {
  error(message: string, ...values: unknown[]): void {
    console.error(message, ...values)
  },

  /** What happens in ordinary use, such as a request that fails while the network is away. */
  warn(message: string, ...values: unknown[]): void {
    console.warn(message, ...values)
  },
}
