import type { ComponentType } from 'react'
import { BaseComponent } from '#foundation/components/BaseComponent.tsx'
import { PERMISSION_CODES } from '#foundation/constants/PERMISSION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { User } from '#foundation/records/UserSchema.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { NetworkCheckIndicator } from '#ui-kit/header/NetworkCheckIndicator.tsx'
import { HelpButton } from '../help/HelpButton.tsx'
import { ClassContextHolder } from './ClassContextHolder.ts'
import { headerParts } from './headerParts.ts'

/** What the header hands to the components that it shows. */
export interface HeaderItemProps {
  /** Names the help that belongs to the current page. */
  helpKeyword: string
}

export interface HeaderItem {
  name?: string
  /** The route that the item leads to. */
  href?: string
  /** Style classes of a masthead button. */
  icon?: string
  /** Shown in the place of a link. */
  itemClass?: ComponentType<HeaderItemProps>
  ref?: string
  /** Asked each time the header is shown. */
  visible?: boolean | (() => boolean)
  /** It stays in the page while it isn't visible, for what else opens its window. */
  worksUnseen?: boolean
  /** Where the pages stand in a menu, this one has its place in the header itself. */
  staysInHeader?: boolean
  /** Asked once, when the items are made. */
  accessible?: boolean | (() => boolean)
  helpKeyword?: string
  /** The item to whose page this one belongs. */
  parentHref?: string
  /** Handlers of the page's events. */
  config?: Record<string, (event: { item?: { type?: string; id?: string } }) => void>
}

export interface HeaderItems {
  /** At the end: signing in, or the user's own tools. */
  mastHeadItems: HeaderItem[]
  /** The main pages. */
  navigationItems: HeaderItem[]
}

export const HeaderNavigation = {
  /** The header's items for a user, or for a visitor. */
  getHeaders: async (user?: User | null): Promise<HeaderItems> => createHeaders(user),
}

export function createHeaders(user?: User | null): HeaderItems {
  const isAccessible = ({ accessible = true }: HeaderItem) =>
    typeof accessible === 'function' ? accessible() : accessible
  return {
    mastHeadItems: (user ? userTools(user) : visitorButtons()).filter(isAccessible),
    navigationItems: (user ? userPages(user) : visitorPages()).filter(isAccessible),
  }
}

const isSmall = () => BaseComponent.pageResolution === BaseComponent.RESOLUTION.SMALL
const canAwardBadges = () => AppConfig.hasBadges() && UserStore.hasPermission(PERMISSION_CODES.BADGE_ACCESS)
const isSignedOut = () => !UserStore.isAuthenticated()
const hasStorefront = () => AppConfig.hasMarketplace() && AppConfig.isCloudEnabled()
const signUpText = () => (AppConfig.isFreeSite() ? lang.tws.header.signupFree : lang.tws.header.signup)

function visitorButtons(): HeaderItem[] {
  return [
    {
      name: lang.tws.header.login,
      icon: 'cta-button nav-button',
      href: 'login',
      visible: () => isSignedOut() && !isSmall(),
    },
    {
      name: signUpText(),
      icon: 'cta-button button-primary',
      href: 'register',
      visible: () => isSignedOut() && AppConfig.isRegistrationAllowed() && !isSmall(),
    },
  ]
}

function userTools({ userType }: User): HeaderItem[] {
  const isTeaching = userType !== 'STUDENT'
  return [
    { itemClass: () => <NetworkCheckIndicator />, accessible: !isSmall() },
    {
      itemClass: BadgeButton,
      ref: 'badgeButton',
      worksUnseen: true,
      accessible: isTeaching,
      visible: () => !isSmall() && canAwardBadges(),
    },
    { itemClass: HeaderHelp, accessible: isTeaching, visible: () => !isSmall() && AppConfig.isCloudEnabled() },
    { itemClass: UserMenu },
  ]
}

function visitorPages(): HeaderItem[] {
  const { home, storefront, product, login } = lang.tws.header
  return [
    { name: home, href: '/' },
    { name: storefront, href: '/marketplace', accessible: hasStorefront, visible: hasStorefront },
    {
      name: product,
      href: '/product',
      accessible: AppConfig.hasMarketplace,
      visible: false,
      parentHref: 'marketplace',
    },
    { name: login, href: '/login', staysInHeader: true, visible: () => isSignedOut() && isSmall() },
    {
      name: signUpText(),
      href: '/register',
      visible: () => isSignedOut() && AppConfig.isRegistrationAllowed() && isSmall(),
    },
  ]
}

function userPages({ userType }: User): HeaderItem[] {
  const isTeaching = userType !== 'STUDENT'
  const { home, classes, drive, storefront, product } = lang.tws.header
  return [
    { name: home, href: '/', accessible: isTeaching && AppConfig.isCloudEnabled(), helpKeyword: 'home-page' },
    {
      name: classes,
      href: '/class',
      accessible: UserStore.hasPermission(PERMISSION_CODES.CLASS_MANAGE, PERMISSION_CODES.STUDENT_CLASS_JOIN),
      helpKeyword: 'class-page',
      config: {
        'class:changed': ({ item }) => {
          if (item?.type === 'SECTION') ClassContextHolder.classContext = item.id
        },
      },
    },
    { name: drive, href: '/drive', accessible: AppConfig.isCloudEnabled, helpKeyword: 'drive-page' },
    {
      name: storefront,
      href: '/marketplace',
      accessible: isTeaching && hasStorefront(),
      visible: hasStorefront,
      helpKeyword: 'marketplace',
    },
    {
      name: product,
      href: '/product',
      accessible: isTeaching && AppConfig.hasMarketplace(),
      visible: false,
      parentHref: 'marketplace',
    },
  ]
}

const { badgeButton, userCenter } = headerParts
const BadgeButton = () => <Bundle load={badgeButton} optional />
const UserMenu = () => (
  <Bundle load={userCenter} props={{ onBadgeSelect: canAwardBadges() ? toggleBadge : undefined }} optional />
)

async function toggleBadge(): Promise<void> {
  ;(await badgeButton()).default.toggleBadge()
}

function HeaderHelp({ helpKeyword }: HeaderItemProps) {
  return <HelpButton alignDropdownLeft helpKeyword={helpKeyword} />
}
