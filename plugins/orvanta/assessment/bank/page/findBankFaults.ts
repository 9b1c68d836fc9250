import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { BANK_LIMITS } from '#tenant-server/contract/itemBanks.ts'
import type { ActivityBank } from '../services/ActivityBank.ts'

/** What is wrong with each text of a bank. The drive's own form allows longer ones than can be saved here. */
export function findBankFaults(bank: ActivityBank): { name?: string; description?: string } {
  const tooLong = (field: keyof typeof BANK_LIMITS) =>
    (bank[field]?.length ?? 0) > BANK_LIMITS[field] ? stringFormat(lang.bank.tooLong, BANK_LIMITS[field]) : undefined
  const { required } = lang.assessment.builder.forms.validationShared
  return { name: bank.name?.trim() ? tooLong('name') : required, description: tooLong('description') }
}
