import { z } from 'zod'
import { toWebAddress } from '#drive/services/toWebAddress.ts'
import type { User } from '../../auth/users.ts'
import { id, name } from '../../http/fields.ts'

export const entryName = name(255)

/** The address of a link, which is http or https. */
export const webAddress = z
  .string()
  .max(4000)
  .transform((text) => toWebAddress(text) ?? '')
  .pipe(z.string().min(1))

/** Only a publisher marks a link as one that needs the token of a subscription. */
export const readTokenMark = (user: User, mark?: boolean) => (user.userIsPublisher ? mark : undefined)

/** The entries of one request, which changes all of them or none. */
export const several = <Row extends z.ZodType>(row: Row) => z.array(row).min(1).max(1000)

/** Each once: one that is named again and again would keep everybody waiting. */
export const idList = several(id).transform((ids) => [...new Set(ids)])
