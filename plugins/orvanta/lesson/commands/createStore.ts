import { makeAutoObservable, observableRef } from 'mobx'

type Setters<Fields> = { [Name in keyof Fields & string as `set${Capitalize<Name>}`]: (value: Fields[Name]) => void }

/** An observable store with a setter for each field, unless its members bring one. Fields are observed by reference. */
export function createStore<Fields extends object, Members extends object>(
  fields: Fields,
  members: Members & ThisType<Fields & Members>,
): Readonly<Fields> & Omit<Setters<Fields>, keyof Members> & Members {
  const store: Record<string, unknown> = { ...fields } as Record<string, unknown>
  const names = Object.keys(fields)
  for (const name of names) {
    store[`set${name[0]!.toUpperCase()}${name.slice(1)}`] = (value: unknown) => {
      store[name] = value
    }
  }
  Object.defineProperties(store, Object.getOwnPropertyDescriptors(members))
  const annotations = Object.fromEntries(names.map((name) => [name, observableRef]))
  // The setters were added by name, which the compiler can't follow.
  return makeAutoObservable(store, annotations, { autoBind: true }) as never
}
