/** Fails unless the configuration of a game object has all these fields. */
export function requireConfig<Config extends object>(config: Config, ...names: (keyof Config & string)[]): void {
  const missing = names.find((name) => config[name] === undefined || config[name] === null)
  if (missing) throw new Error(`Config object is missing the property ${missing}. This value is required.`)
}
