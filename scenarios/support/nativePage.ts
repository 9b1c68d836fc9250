import { Compression } from '#foundation/compression/Compression.ts'
import { LzmaWorkerClient } from '#foundation/compression/LzmaWorkerClient.ts'
import { AppEventBus } from '#foundation/events/buses.ts'
import { HostBridge } from '#foundation/hosts/HostBridge.ts'
import { NativeServices } from '#foundation/hosts/NativeServices.ts'

/** What pages in and around a native container use, within reach of a story. */
const native = { AppEventBus, Compression, HostBridge, LzmaWorkerClient, NativeServices, heard: [] as unknown[] }
export type NativePage = typeof native

Object.assign(window, { native })
