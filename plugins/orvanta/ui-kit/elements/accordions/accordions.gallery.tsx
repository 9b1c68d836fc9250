/*
 * Shows the accordions in the gallery, with their callbacks sent to the gallery's log. The samples
 * differ in who keeps the open state: the ARIA accordion does so itself, while the other two need
 * a state in the sample that is changed on each press. Components that only work together share
 * one sample.
 */
import { type ReactNode, useState } from 'react'
import type { Gallery } from '../../gallery/gallery.ts'
import {
  Accordion,
  AccordionContent,
  AccordionHeader,
  AccordionInner,
  type AccordionInnerProps,
  SectionAccordion,
} from './Accordion.tsx'
import {
  OVAriaAccordion,
  OVAriaAccordionItem,
  OVAriaAccordionItemBody,
  OVAriaAccordionItemTitle,
} from './OVAriaAccordion.tsx'

/**
 * `title` and `toggled` are read off the element by `SectionAccordion`; the section itself draws
 * only its children.
 */
const Section = ({ children }: AccordionInnerProps & { children?: ReactNode }) => <p>{children}</p>

/**
 * All items start closed and only one opens at a time: pressing Handsets logs [0], then Students
 * logs [1], and Students again logs an empty list. The disabled title ignores presses.
 */
const ariaAccordion: Gallery[string] = ({ log }) => (
  <OVAriaAccordion wrapperCls="gallery-wide" onChange={log('onChange')}>
    <OVAriaAccordionItem>
      <OVAriaAccordionItemTitle>Handsets</OVAriaAccordionItemTitle>
      <OVAriaAccordionItemBody>Twelve are switched on.</OVAriaAccordionItemBody>
    </OVAriaAccordionItem>
    <OVAriaAccordionItem>
      <OVAriaAccordionItemTitle>Students</OVAriaAccordionItemTitle>
      <OVAriaAccordionItemBody>Twenty-four are here.</OVAriaAccordionItemBody>
    </OVAriaAccordionItem>
    <OVAriaAccordionItem disabled>
      <OVAriaAccordionItemTitle showIcon={false}>Disabled</OVAriaAccordionItemTitle>
      <OVAriaAccordionItemBody>Never seen</OVAriaAccordionItemBody>
    </OVAriaAccordionItem>
  </OVAriaAccordion>
)

/**
 * Starts open, and a press is logged with the `idx` given below, 3. Without the `setOpen` call the
 * item would never close.
 */
const oneItem: Gallery[string] = function AccordionSample({ log }) {
  const [isOpen, setOpen] = useState(true)
  const handleToggled = (_: unknown, index: number) => {
    log('onItemToggled')(index)
    setOpen(!isOpen)
  }
  return (
    <Accordion wrapperCls="gallery-wide" idx={3} onItemToggled={handleToggled}>
      <AccordionInner title="Angles in a triangle" toggled={isOpen}>
        <AccordionHeader>Angles in a triangle</AccordionHeader>
        <AccordionContent>Sold twice</AccordionContent>
      </AccordionInner>
    </Accordion>
  )
}

/**
 * The keys are component names, so a component that is only a part of an accordion appears within
 * the whole.
 */
const gallery: Gallery = {
  OVAriaAccordion: ariaAccordion,
  OVAriaAccordionItem: ariaAccordion,
  OVAriaAccordionItemTitle: ariaAccordion,
  OVAriaAccordionItemBody: ariaAccordion,
  Accordion: oneItem,
  AccordionInner: oneItem,
  AccordionHeader: oneItem,
  AccordionContent: oneItem,
  SectionAccordion: function SectionAccordionSample({ log }) {
    // Feedback has no entry yet, and its undefined `toggled` falls back to closed.
    const [open, setOpen] = useState<Record<string, boolean>>({ scoring: true })
    const handleToggled = (key: string | null) => {
      log('onItemToggled')(key)
      // Copies the other entries, so sections open independently: pressing Feedback first gives
      // both as true. A null key, from a section without one, changes nothing.
      if (key) setOpen({ ...open, [key]: !open[key] })
    }
    return (
      <SectionAccordion wrapperCls="gallery-wide" onItemToggled={handleToggled}>
        <Section key="scoring" title="Scoring" toggled={open.scoring}>
          Two points
        </Section>
        <Section key="feedback" title="Feedback" toggled={open.feedback}>
          Well done
        </Section>
      </SectionAccordion>
    )
  },
}

export default gallery
