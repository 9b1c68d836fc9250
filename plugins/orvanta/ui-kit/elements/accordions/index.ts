export {
  Accordion,
  AccordionContent,
  AccordionHeader,
  AccordionInner,
  type AccordionInnerProps,
  type AccordionProps,
  SectionAccordion,
  type SectionAccordionProps,
} from './Accordion.tsx'
export {
  OVAriaAccordion as AccordionElement,
  OVAriaAccordion as default,
  OVAriaAccordion,
  OVAriaAccordionItem,
  OVAriaAccordionItemBody,
  type OVAriaAccordionItemBodyProps,
  type OVAriaAccordionItemProps,
  OVAriaAccordionItemTitle,
  type OVAriaAccordionItemTitleProps,
  type OVAriaAccordionProps,
} from './OVAriaAccordion.tsx'
