import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { FEATURES } from '../constants/FEATURES.ts'
import type { TenantConfig } from '../records/TenantConfigSchema.ts'
import { ErrorLog } from '../utils/ErrorLog.ts'
import { TenantFeatureService } from './TenantFeatureService.ts'

/** The school that this page belongs to. */
export class Tenant {
  tenantConfig: TenantConfig | null = null

  constructor() {
    makeAutoObservable(this, { tenantConfig: observableRef }, { autoBind: true })
  }

  /** A failure leaves the tenant unknown: the settings then fall back to their defaults, and the page still opens. */
  async initialize(): Promise<void> {
    try {
      const { data } = await TenantFeatureService.getFeatures()
      runInAction(() => {
        this.tenantConfig = data
      })
    } catch (error) {
      ErrorLog.error('TenantStore -> initialize', error)
    }
  }

  getIntercomAppId(): string {
    return this.tenantConfig?.intercomAppId ?? ''
  }

  isParentServiceEnabled(): boolean {
    return this.tenantConfig?.features.some(({ id }) => id === FEATURES.PARENT_SERVICE) ?? false
  }

  collabServerUrl(): string {
    return this.tenantConfig?.collabUrl ?? ''
  }
}

export const TenantStore = new Tenant()
