export { AppRouter } from './AppRouter.ts'
export {
  AppRoutes,
  type RouteDescription,
  type RouteEntry,
  type RouteOptions,
  type RouteProps,
} from './AppRoutes.tsx'
export { Bundle, type BundleProps } from './Bundle.tsx'
export { BundlePage } from './BundlePage.tsx'
export { HeaderJewel, type HeaderJewelProps } from './HeaderJewel.tsx'
export { LegacyPage } from './LegacyPage.tsx'
export { framed, lazyPage } from './lazyPage.tsx'
export { MainPage } from './MainPage.tsx'
export { OVRouter, OVRouter as default } from './OVRouter.tsx'
export { type MetaTag, PageMetadata } from './PageMetadata.tsx'
export { Referrer } from './Referrer.ts'
export { ROUTES } from './ROUTES.ts'
export { RoutePatterns } from './RoutePatterns.ts'
export { type PageHistory, withHistory } from './withHistory.tsx'
