/** Sender and receiver of a lesson that is edited on this page alone: it sends nothing, and nothing arrives. */
export class OfflineCollabStub {
  async transmit(): Promise<void> {}

  destroy(): void {}
}
