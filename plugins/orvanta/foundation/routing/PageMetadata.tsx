import { useEffect } from 'react'
import { lang } from '../locale/lang.ts'

/** The attributes of a meta element. */
export type MetaTag = Record<string, string>

const MARK = 'data-doc-meta'

/** Describes the page to the browser and to search engines, until the next page does. */
export function PageMetadata({ tags = defaultTags() }: { tags?: MetaTag[] }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was there when the page opened counts
  useEffect(() => {
    PageMetadata.removeMetaNodes()
    PageMetadata.insertMetaNodes(tags)
  }, [])
  return <div />
}

PageMetadata.removeMetaNodes = (): void => {
  for (const element of document.head.querySelectorAll(`meta[${MARK}="true"]`)) element.remove()
}

PageMetadata.insertMetaNodes = (tags: MetaTag[]): void => tags.forEach(PageMetadata.insertMetaNode)

PageMetadata.insertMetaNode = (tag: MetaTag): void => {
  if (tag.name === 'title') PageMetadata.insertTitleTag(tag.content ?? '')
  const element = document.createElement('meta')
  for (const [name, value] of Object.entries({ ...tag, [MARK]: 'true' })) element.setAttribute(name, value)
  document.head.append(element)
}

PageMetadata.insertTitleTag = (title: string): void => {
  document.title = title
}

function defaultTags(): MetaTag[] {
  const { title, description } = lang.core.pageMetadata.defaults
  return [
    { name: 'title', content: title },
    { name: 'description', content: description },
  ]
}
