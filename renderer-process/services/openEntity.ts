import type { OpenEntityService } from '#main-process/services/entities/entityServices.ts'
import { host } from '../host.ts'

/** The working copies that builder pages edit; main reads and writes them. */
export const openEntity = host.service<OpenEntityService>('open-entity')
