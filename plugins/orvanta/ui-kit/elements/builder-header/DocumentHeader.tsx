import './builderHeader.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BuilderHeaderActionsContainer, ElementBuilderHeader } from './ElementBuilderHeader.tsx'
import { FileTitle } from './FileTitle.tsx'
import { SaveStatus } from './SaveStatus.tsx'

interface DocumentHeaderProps {
  /** What the page is for, such as "Rubric Builder". */
  purpose?: string
  name?: string
  /** As for its `SaveStatus`. */
  isSaved?: boolean
  wrapperCls?: string
  /** The actions. */
  children: ReactNode
}

/** The header of a page that makes a document with a fixed name: below that, the page's purpose and whether all is saved. */
export function DocumentHeader({ purpose, name, isSaved, wrapperCls, children }: DocumentHeaderProps) {
  return (
    <ElementBuilderHeader
      wrapperCls={clsx('ov-builder-header', wrapperCls)}
      leftActions={<span className="ov-builder-header__logo p-icon-logo-orvanta" aria-hidden />}
      title={
        <>
          <FileTitle text={name} />
          <div className="ov-builder-header__line">
            <h1>{purpose}</h1>
            <SaveStatus isSaved={isSaved} />
          </div>
        </>
      }
      rightActions={<BuilderHeaderActionsContainer>{children}</BuilderHeaderActionsContainer>}
    />
  )
}
