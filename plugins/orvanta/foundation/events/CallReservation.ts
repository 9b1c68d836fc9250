// Kept for its names: nothing in the product uses this file.

import { withResolvers } from '../utils/withResolvers.ts'

type Method = (...args: never[]) => unknown

/** A place in the queue of a method's calls. It settles as its call does; whoever wants the outcome waits for it. */
export interface Reservation<M extends Method = Method> extends Promise<Awaited<ReturnType<M>> | undefined> {
  readonly used: boolean
  /** Runs the call when all earlier places are settled. The promise only tells that it is over, never how. */
  use(...args: Parameters<M>): Promise<void>
  /** Gives the place up, so that it holds back nobody. */
  cancel(): void
}

export interface ReservedMethod<M extends Method = Method> {
  (...args: Parameters<M>): Promise<void>
  readonly original: M
  reserve(): Reservation<M>
}

type MethodName<Scope> = { [Name in keyof Scope]: Scope[Name] extends Method ? Name : never }[keyof Scope]

interface Place<Scope, Name> {
  scope: Scope
  name: Name
}

/** Makes the calls of a method run in the order in which they were reserved, however late their arguments are ready. */
export const CallReservation = {
  wrap<Scope extends object, Name extends MethodName<Scope>>({ scope, name }: Place<Scope, Name>) {
    type M = Extract<Scope[Name], Method>
    const reserved = reserveCalls(scope, scope[name] as M)
    scope[name] = reserved as unknown as Scope[Name]
    return reserved
  },

  unwrap<Scope extends object, Name extends keyof Scope>({ scope, name }: Place<Scope, Name>): void {
    const method = scope[name]
    if (typeof method === 'function' && 'original' in method) scope[name] = method.original as Scope[Name]
  },
}

function reserveCalls<M extends Method>(scope: object, original: M): ReservedMethod<M> {
  const open = new Set<Promise<unknown>>()

  function reserve(): Reservation<M> {
    type Result = Awaited<ReturnType<M>> | undefined
    const { promise, resolve, reject } = withResolvers<Result>()
    const earlier = [...open]
    const leave = () => {
      open.delete(promise)
    }
    const settled = promise.then(leave, leave)
    const run = (args: Parameters<M>) => {
      try {
        resolve(original.apply(scope, args) as Result)
      } catch (error) {
        reject(error)
      }
    }
    open.add(promise)

    const reservation = Object.assign(promise, {
      used: false,
      use(...args: Parameters<M>): Promise<void> {
        if (reservation.used) throw new Error('reservation already used')
        reservation.used = true
        const awaited = earlier.filter((place) => open.has(place))
        // One failed call must not keep the later ones from running.
        if (awaited.length > 0) void Promise.allSettled(awaited).then(() => run(args))
        else run(args)
        return settled
      },
      cancel(): void {
        if (reservation.used) return
        reservation.used = true
        leave()
        resolve(undefined)
      },
    })
    return reservation
  }

  return Object.assign((...args: Parameters<M>) => reserve().use(...args), { original, reserve })
}
