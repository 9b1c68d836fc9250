import { MessageKeys, type MessageParams } from '../locale/MessageKeys.ts'
import type { RestEnvelope } from './RestEnvelope.ts'

/** Replaces the message keys of an answer by their texts, in place. */
export function localizeEnvelope(envelope: RestEnvelope, params?: MessageParams): void {
  for (const keys of [envelope.warnMsgKeys, envelope.infoMsgKeys, envelope.errorMsgKeys]) {
    MessageKeys.updateKeyToString(keys, params)
  }
  for (const fields of [envelope.fieldLevelErrorMsgKeys ?? []].flat()) {
    for (const [field, keys] of Object.entries(fields ?? {}))
      fields[field] = MessageKeys.updateKeyToString(keys, params)
  }
}
