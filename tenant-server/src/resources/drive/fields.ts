import { z } from 'zod'
import { toWebAddress } from '#drive/services/toWebAddress.ts'
import { id } from '../../http/fields.ts'

export const entryName = z.string().trim().min(1).max(255)

/** The address of a link, which is http or https. */
export const webAddress = z
  .string()
  .max(4000)
  .transform((text) => toWebAddress(text) ?? '')
  .pipe(z.string().min(1))

/** The entries of one request, which changes all of them or none. */
export const several = <Row extends z.ZodType>(row: Row) => z.array(row).min(1).max(1000)

export const idList = several(id)
