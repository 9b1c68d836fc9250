import '#ui-kit/styles/card-fonts.css'
import './fill-blank.css'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import '#ui-kit/rich-text/math/typesetter.ts'
import { replaceBlanks } from '../../rules/blanks.ts'

interface TextWithBlanksProps {
  html?: string
  /** With the place of the blank's slot. */
  renderBlank: (index: number) => ReactNode
}

/** Rich text with something else in each blank. It loads no editor, and draws again when formulas can be typeset. */
export const TextWithBlanks = observer(function TextWithBlanks({ html = '', renderBlank }: TextWithBlanksProps) {
  const text = useRef<HTMLDivElement>(null)
  const [places, setPlaces] = useState<HTMLElement[]>([])
  const safe = HtmlSanitizer.sanitize(
    replaceBlanks(html, ({ index }) => `<span data-slot="${index}"></span>`),
  ).replaceAll('<span data-slot', '<span class="ov-blank" data-slot')
  const content = useMemo(() => ({ __html: safe }), [safe])
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new text has new places
  useLayoutEffect(() => {
    setPlaces([...text.current!.querySelectorAll<HTMLElement>('.ov-blank')])
  }, [content])
  return (
    <>
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: sanitized */}
      <div ref={text} className="ov-rich-text ov-text-with-blanks" dir="auto" dangerouslySetInnerHTML={content} />
      {places.map((place, at) => createPortal(renderBlank(Number(place.dataset.slot)), place, at))}
    </>
  )
})
