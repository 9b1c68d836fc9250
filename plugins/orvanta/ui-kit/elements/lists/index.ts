export { AssessmentSlideshow, type AssessmentSlideshowProps } from './AssessmentSlideshow.tsx'
export { type ClickedRow, DataList, type DataListProps, type DataListState, type ListPage } from './DataList.tsx'
export { ImageLoaderPlus, type ImageLoaderPlusProps } from './ImageLoaderPlus.tsx'
export { LazyList, type LazyListProps } from './LazyList.tsx'
export type { ListHeading } from './ListHeadings.tsx'
export { CardPagination, Pagination, type PaginationProps } from './Pagination.tsx'
export { type PanelAction, PanelContainer, type PanelContainerProps } from './PanelContainer.tsx'
export { pageWindow } from './pageWindow.ts'
export { processData } from './processData.ts'
export {
  SelectableListItem,
  type SelectableListItemProps,
  type SelectableListItemState,
} from './SelectableListItem.tsx'
export { SimpleList, type SimpleListProps, type SimpleListRow } from './SimpleList.tsx'
export { Spinner } from './Spinner.tsx'
