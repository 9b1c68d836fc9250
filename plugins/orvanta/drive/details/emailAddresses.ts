export const MOST_RECIPIENTS = 20

const ADDRESS =
  /^([^<>()[\]\\.,;:\s@"]+(\.[^<>()[\]\\.,;:\s@"]+)*|".+")@(\[\d{1,3}(\.\d{1,3}){3}\]|([a-zA-Z\d-]+\.)+[a-zA-Z]{2,})$/

export const isEmailAddress = (text: string): boolean => ADDRESS.test(text)

/** The pieces of a typed list, without blanks and each once. */
export function splitAddresses(text: string): string[] {
  return [...new Set(text.replace(/\s/g, '').split(',').filter(Boolean))]
}
