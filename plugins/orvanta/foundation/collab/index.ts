// Kept for its names: nothing in the product uses this file.

import { CONSTANTS } from '../constants/CONSTANTS.ts'

export { Channel } from './Channel.ts'
export { ChannelFactory } from './ChannelFactory.ts'
export { ConnectionManager } from './ConnectionManager.ts'
export { DataHandler, type DataHandlerConfig } from './DataHandler.ts'
export { DataTransmitter, type Transmittable } from './DataTransmitter.ts'
export { type BusHandler, EventBus, type Reply } from './EventBus.ts'
export { Message } from './Message.ts'

export const CollabConstants = CONSTANTS.COLLAB
