import { BrowserInfo } from '../components/BrowserInfo.ts'
import { CONSTANTS } from '../constants/CONSTANTS.ts'
import { LegacyStorageHelper } from '../utils/StorageHelper.ts'
import { generateHouseId } from './houseIds.ts'

const { STORAGE, DEVICE } = CONSTANTS

/** What this browser is called among a class's devices. */
export const DeviceIdentity = {
  /** Lasts until `resetId`, or until something else has broken the stored value. */
  get id(): string {
    const stored = LegacyStorageHelper.getValue<string>(STORAGE.DEVICE_ID)
    if (stored) return stored
    const id = generateHouseId(false)
    LegacyStorageHelper.setValue(STORAGE.DEVICE_ID, id)
    return id
  },

  get type(): string {
    if (BrowserInfo.isTablet) return 'tablet'
    return BrowserInfo.isPhone ? 'mobile' : DEVICE.TYPE.DESKTOP
  },

  resetId(): void {
    LegacyStorageHelper.removeValue(STORAGE.DEVICE_ID)
  },
}
