import type { Settings } from '../../http/resource.ts'

/** Where parents get their app; nothing while the school doesn't invite parents. A path means this server. */
export function findParentApp({ mail, parentAppUrl }: Settings): string | undefined {
  return mail && parentAppUrl ? new URL(parentAppUrl, mail.home()).href : undefined
}
