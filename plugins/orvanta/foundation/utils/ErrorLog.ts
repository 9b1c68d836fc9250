/** Where the web application reports what went wrong without a teacher having to know. */
export const ErrorLog = {
  error(message: string, ...values: unknown[]): void {
    console.error(message, ...values)
  },
}
