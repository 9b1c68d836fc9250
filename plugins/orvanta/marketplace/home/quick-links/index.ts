export { QuickLink, QuickLink as default } from './QuickLink.tsx'
export { QuickLinkConstants } from './QuickLinkConstants.ts'
export { QuickLinkListItem, QuickLinkNavigation } from './QuickLinkNavigation.tsx'
