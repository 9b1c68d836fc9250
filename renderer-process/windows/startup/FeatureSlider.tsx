/*
 * Shows the slides as a horizontally scrolling list with arrows and dots beneath. The scroll
 * position is the source of truth: buttons only scroll the list, and its scroll event then updates
 * `current`, which marks the dot, hides the other slides from screen readers and disables the
 * arrows at both ends.
 */
import { useRef, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { cssUrl } from '#foundation/utils/cssUrl.ts'
import { ShellButton } from '../../components/ShellButton.tsx'
import annotate from './media/slider-annotate.png'
import capture from './media/slider-capture.png'
import classes from './media/slider-classes.png'
import newResources from './media/slider-new-resources.png'
import poll from './media/slider-poll.png'
import wheelAnimation from './media/slider-wheel-animation-intro.gif'
import './startup.css'

const texts = i18n.components.panels.startup.intro

/**
 * The order here is the order on screen. Titles serve as React keys for slides and dots, so no two
 * may be the same.
 */
const slides = [
  { title: texts.page1Title, messages: [texts.page1Message1, texts.page1Message2], image: wheelAnimation },
  { title: texts.page2Title, messages: [texts.page2Message], image: classes },
  { title: texts.page3Title, messages: [texts.page3Message], image: poll },
  { title: texts.page4Title, messages: [texts.page4Message], image: newResources },
  { title: texts.page5Title, messages: [texts.page5Message], image: annotate },
  { title: texts.page6Title, messages: [texts.page6Message], image: capture },
]

/** Six slides on what the application can do; a finger moves them, and so do buttons and dots. */
export function FeatureSlider() {
  const list = useRef<HTMLUListElement>(null)
  const [current, setCurrent] = useState(0)

  // Doesn't touch `current` itself, so a finger and a button take the same path. An index without
  // a slide does nothing.
  const show = (index: number) => list.current?.children[index]?.scrollIntoView({ inline: 'center', block: 'nearest' })
  const handleScroll = () => {
    // Rounds to the nearest slide: in a list 800 pixels wide, 1100 gives 1.375 and so slide 1,
    // while -1600 in a right-to-left list gives slide 2. This needs slides as wide as the list.
    const { scrollLeft = 0, clientWidth = 1 } = list.current ?? {}
    // Right-to-left lists count from 0 downwards.
    setCurrent(Math.round(Math.abs(scrollLeft) / clientWidth))
  }

  return (
    <section className="feature-slider" aria-label={texts.label}>
      <ul ref={list} onScroll={handleScroll}>
        {slides.map(({ title, messages, image }, index) => (
          <li key={title} aria-hidden={index !== current}>
            <div className="slide-image" style={{ backgroundImage: cssUrl(image) }} />
            <h1>{title}</h1>
            <p>{messages.join(' ')}</p>
          </li>
        ))}
      </ul>
      <nav>
        <ShellButton
          type={3}
          style="round"
          repeats
          icon="p-icon-angle-left"
          tooltip={texts.previous}
          disabled={current === 0}
          action={() => show(current - 1)}
        />
        {slides.map(({ title }, index) => (
          <button
            key={title}
            type="button"
            className="slide-dot"
            aria-label={title}
            aria-current={index === current}
            onClick={() => show(index)}
          />
        ))}
        <ShellButton
          type={3}
          style="round"
          repeats
          icon="p-icon-angle-right"
          tooltip={texts.next}
          disabled={current === slides.length - 1}
          action={() => show(current + 1)}
        />
      </nav>
    </section>
  )
}
