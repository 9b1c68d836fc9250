import type { ComponentType, ReactNode } from 'react'
import type { LegacyView, ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { RawResource } from './services/DriveResource.ts'

type Load<Part> = () => Promise<Part>

export interface UploadRequest {
  /** "UPLOAD" for any file, else the kind of import: "FLIPCHART", "POWERPOINT", "NOTEBOOK", "QTI" or "CSV". */
  type: string
  /** Of a CSV file: "NUMBER", "SHORT_TEXT", "MULTIPLE_CHOICE" or "MATH". */
  questionType?: string
  currentDirectory: { id: string; categoryObjectId: string }
  /** The object types that may be chosen; none stands for all. */
  objectTypes?: string[]
  /** A file lies in the folder, or an import has ended. */
  onArrived: (item?: RawResource) => void
}

export interface CommentList extends LegacyView {
  isDirty(): boolean
  loadMore(): unknown
}

/** What the drive shows of other areas, each fetched when it is first needed. What is missing here isn't offered. */
export const driveParts: {
  /** Lets the user choose files, sends them and shows their progress. */
  upload?: Load<(request: UploadRequest) => void>
  previews?: Load<{ retrievePreviewInstance(item: object, isFull: boolean, props?: object): ReactNode }>
  commentList?: Load<ViewClass<CommentList>>
  classesSelect?: Load<{
    default: ComponentType<{ value: string[]; onChange: (ids: string[]) => void; placeholder: string; id: string }>
  }>
  publishForm?: Load<ViewClass>
} = {}
