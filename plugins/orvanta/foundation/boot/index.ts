export { AppLoader, AppLoader as default, type AppLoaderProps } from './AppLoader.tsx'
export { LocaleLoader } from './LocaleLoader.ts'
export { OrvantaLoader } from './OrvantaLoader.ts'
export { askForUser, OrvantaUserLoader } from './OrvantaUserLoader.ts'

/** Has nothing to load. */
export const EmptyLoader = () => Promise.resolve()
