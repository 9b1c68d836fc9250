/** What the header shows of later areas, each in a piece of code of its own. The header goes without what can't be loaded. */
export const headerParts = {
  /** The signed-in user's menu. */
  userCenter: () => import('#accounts/profile/UserCenterDropdown.tsx'),
  /** Opens the window in which badges are given. */
  badgeButton: () => import('#assignments/badges/awarding/BadgeHeaderButton.tsx'),
  /** Starts and joins class sessions. */
  sessionButton: () => import('#presenter/open-class/HeaderSession.tsx'),
}
