import { CollabMessage } from '#foundation/collab/CollabMessage.ts'
import { ChannelFactory, ConnectionManager, DataTransmitter } from '#foundation/collab/index.ts'
import { MessageFactory } from '#foundation/collab/MessageFactory.ts'
import { Compression } from '#foundation/compression/Compression.ts'
import { FetchClient } from '#foundation/rest/FetchClient.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { UserStore } from '#foundation/users/UserStore.ts'

/** What pages of the web application use to work together, within reach of a story. */
const collab = {
  ChannelFactory,
  CollabMessage,
  Compression,
  ConnectionManager,
  DataTransmitter,
  FetchClient,
  MessageFactory,
  TenantStore,
  UserContext,
  UserStore,
  // biome-ignore lint/suspicious/noExplicitAny: the story knows what was sent
  heard: [] as any[],
}
export type Collab = typeof collab

Object.assign(window, { collab })
