import { MessageKeys } from '../locale/MessageKeys.ts'

/** Whether a failed back-end call names a message key, also where the call's keys have become texts already. */
export function hasError(failure: unknown, key: string): boolean {
  if (typeof failure === 'string') return failure === key
  const { responseJSON, errorMsgKeys = responseJSON?.errorMsgKeys } = Object(failure)
  return [errorMsgKeys].flat().some((named) => named === key || named === MessageKeys.updateKeyToString(key))
}
