export { StandardsList } from './StandardsList.tsx'
export { StandardsListItem } from './StandardsListItem.tsx'
