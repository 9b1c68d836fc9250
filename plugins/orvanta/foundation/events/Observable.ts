type Handler = (data: never, topic: never) => unknown

/** The topic of subscriptions that name none. */
const EMPTY_TOPIC = undefined

/** A hub of topics, whose handlers may answer with values or promises. Any value can be a topic. */
export class Observable {
  /** Topics stay in the order of their first subscription, also when their last handler has gone. */
  readonly observers = new Map<unknown, Handler[]>()

  subscribe(handler: Handler): void
  subscribe(topic: unknown, handler: Handler): void
  subscribe(...subscription: [unknown, Handler?]): void {
    const { topic, handler } = readSubscription(subscription)
    const handlers = this.observers.get(topic)
    if (handlers) handlers.push(handler)
    else this.observers.set(topic, [handler])
  }

  unsubscribe(handler: Handler): void
  unsubscribe(topic: unknown, handler: Handler): void
  unsubscribe(...subscription: [unknown, Handler?]): void {
    const { topic, handler } = readSubscription(subscription)
    const handlers = this.observers.get(topic) ?? []
    const index = handlers.indexOf(handler)
    if (index >= 0) handlers.splice(index, 1)
  }

  /** The handlers' results; without handlers one fulfilled promise, so that there is always something to wait for. */
  publish(data?: unknown, topic?: unknown): unknown[] {
    const handlers = this.handlersOf(topic)
    return handlers.length > 0 ? handlers.map((handle) => handle(data, topic)) : [Promise.resolve()]
  }

  /** Each handler gets what the one before it has answered. */
  async pipe(data?: unknown, topic?: unknown): Promise<unknown> {
    let result = data
    for (const handle of this.handlersOf(topic)) result = await handle(result, topic)
    return result
  }

  broadcast(data?: unknown): Map<unknown, unknown[]> {
    return new Map(Array.from(this.observers.keys(), (topic) => [topic, this.publish(data, topic)]))
  }

  bind(handler: Handler): void
  bind(topic: unknown, handler: Handler): void
  bind(...subscription: [unknown, Handler?]): void {
    this.subscribe(...(subscription as [unknown, Handler]))
  }

  unbind(handler: Handler): void
  unbind(topic: unknown, handler: Handler): void
  unbind(...subscription: [unknown, Handler?]): void {
    this.unsubscribe(...(subscription as [unknown, Handler]))
  }

  /** As `publish`, with the topic first. */
  trigger(topic?: unknown, data?: unknown): unknown[] {
    return this.publish(data, topic)
  }

  /** A copy, since a handler may subscribe or leave while it is called. */
  private handlersOf(topic: unknown): ((data: unknown, topic: unknown) => unknown)[] {
    return [...(this.observers.get(topic) ?? [])] as ((data: unknown, topic: unknown) => unknown)[]
  }
}

function readSubscription(subscription: [unknown, Handler?]): { topic: unknown; handler: Handler } {
  const [topic, handler] = subscription
  return handler ? { topic, handler } : { topic: EMPTY_TOPIC, handler: topic as Handler }
}
