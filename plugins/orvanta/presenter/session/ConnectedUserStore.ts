import { Board, type HandsetResponse } from '#foundation/board/Board.ts'
import { foldCase } from '#foundation/locale/foldCase.ts'
import { LocalCollection, type Stored } from '#foundation/utils/LocalCollection.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import type { ConnectedUser } from '#tenant-server/contract/sessions.ts'
import { CLASS_SESSION_CONSTANTS } from './CLASS_SESSION_CONSTANTS.ts'

const { DEVICE_TYPE } = CLASS_SESSION_CONSTANTS.ROSKELQ

/** A student who answers on a handset. Its device id also stands for a user token. */
export interface HandsetUser extends ConnectedUser {
  id: string
  deviceId: string
  lastUpdatedOn: number
}

/** The names that students have typed on the board's handsets, kept in this browser. */
class HandsetNames {
  private stored: LocalCollection<HandsetUser> | undefined

  async addUser(user: HandsetUser): Promise<void> {
    const [earlier] = this.getUser(user.id)
    await (earlier ? this.users.replace({ ...user, _id: earlier._id }) : this.users.put(user))
  }

  getUser(id: string): Stored<HandsetUser>[] {
    return this.users.get((user) => user.id === id)
  }

  getUsers(): HandsetUser[] {
    return this.users.list()
  }

  getUserById(userId: string): HandsetUser[] {
    return this.users.get((user) => user.userId === userId)
  }

  getUserByName(name = ''): HandsetUser[] {
    return this.users.get(({ userName }) => foldCase(userName?.trim() ?? '') === foldCase(name.trim()))
  }

  getUsersByDeviceIds(ids: readonly string[]): HandsetUser[] {
    return this.users.get(({ id }) => ids.includes(id))
  }

  async removeUser(id: string): Promise<void> {
    const [user] = this.getUser(id)
    if (!user) throw new Error(`No handset ${id} has a name`)
    await this.users.delete(user._id)
  }

  /** The named handsets that the board reports now; none where there is no board. */
  async findPresent(): Promise<HandsetUser[]> {
    const devices = await Board.getDevices().catch(() => [])
    return this.getUsersByDeviceIds(devices.map(([id = '']) => id))
  }

  private get users(): LocalCollection<HandsetUser> {
    if (!this.stored) {
      this.stored = new LocalCollection()
      LocalCollection.connectToLocalStorage(this.stored, 'ov-named-handsets')
      this.stored.sync()
    }
    return this.stored
  }
}

export const ConnectedUserStore = new HandsetNames()

/** The student who has typed their name on a handset. */
export function toHandsetUser({ uid, data }: HandsetResponse): HandsetUser {
  const id = String(uid)
  return {
    id,
    deviceId: id,
    deviceName: id,
    userToken: id,
    deviceType: DEVICE_TYPE,
    userName: data,
    lastUpdatedOn: schoolNow(),
  }
}

export function isHandset(user: ConnectedUser): user is HandsetUser {
  return user.deviceType === DEVICE_TYPE
}
