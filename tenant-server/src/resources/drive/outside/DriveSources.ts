import { z } from 'zod'
import { readSettingsFile } from '../../../readSettingsFile.ts'

const address = z.url({ protocol: /^https?$/ })

const cloudDrive = z.object({
  provider: z.enum(['GOOGLE_DRIVE', 'DROP_BOX', 'SKY_DRIVE', 'SKY_DRIVE_BUSINESS']),
  /** The school's name and secret at the provider. */
  clientKey: z.string(),
  clientSecret: z.string(),
  /** In the place of the provider's own hosts. */
  origin: address.optional(),
})

const driveSources = z.object({
  cloudDrives: z.array(cloudDrive).optional(),
  /** Other Orvanta servers whose community all staff may browse, each by an account there that keeps nothing private. */
  communities: z
    .array(z.object({ name: z.string(), url: address, userName: z.string(), password: z.string() }))
    .optional(),
  /** Staff may connect their own drive on another Orvanta server. */
  userRepositories: z.boolean().optional(),
  /** A SearXNG server that answers in JSON. */
  searchUrl: address.optional(),
})

export type CloudDrive = z.infer<typeof cloudDrive>

/** The sources outside the school that its drive offers, as the operator sets them up. */
export type DriveSources = z.infer<typeof driveSources>

/** Reads them from a JSON file that only the operator can read. */
export function readDriveSources(file: string): DriveSources {
  return readSettingsFile(file, driveSources)
}
