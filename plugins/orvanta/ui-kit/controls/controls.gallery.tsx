/*
 * Holds a live sample for the controls of this folder, keyed by the control's name. Samples with
 * something to change keep it in their own state and feed it back through the control's callbacks,
 * as an owner would. What a callback receives can also be passed to log under the callback's name.
 * The drag samples share one Card, wrapped in different ways.
 */
import clsx from 'clsx'
import { useState } from 'react'
import type { Gallery } from '../gallery/gallery.ts'
import { ColorPalette } from './ColorPalette.tsx'
import { ColorPickerInput } from './ColorPickerInput.tsx'
import { DnD, type DnDElement, type DnDState, DnDWrapper } from './dnd/DnD.tsx'
import { DnDContext } from './dnd/DnDContext.tsx'
import { IncrementDecrementScaler } from './IncrementDecrementScaler.tsx'
import { RangeSlider } from './RangeSlider.tsx'

interface CardProps extends DnDState {
  item: string
}

/**
 * The ref marks the element that stands for the card. While something hovers over it, isDroppable
 * decides between the inviting class and the refusing one.
 */
function Card({ item, isDragging, isBeingHovered, isDroppable, isDraggingPreview, wrapperComponentRef }: CardProps) {
  return (
    <div
      ref={wrapperComponentRef}
      className={clsx(
        'list-item ov-card',
        (isDragging || isDraggingPreview) && 'is-dragging',
        isBeingHovered && (isDroppable ? 'is-hover' : 'row-not-droppable'),
      )}
    >
      {item}
    </div>
  )
}

/**
 * These are made once, outside the samples: a component created during rendering would be a new
 * type each time, and React would remount its cards. All four share the type name 'Card'.
 */
const DraggableCard = DnD('Card', Card)
const FixedCard = DnD('Card', Card, { draggable: false })
const SourceCard = DnD('Card', Card, { droppable: false })
const WrappedCard = DnDWrapper('Card', Card)
const Cards = DnDContext(({ children }: { children: React.ReactNode }) => (
  <div className="gallery-cards">{children}</div>
))

type CardElement = DnDElement<{ item?: string }>

const gallery: Gallery = {
  RangeSlider: function RangeSliderSample({ log }) {
    const [value, setValue] = useState(60)
    return (
      <>
        <RangeSlider
          label="Opacity"
          max={100}
          value={value}
          showValue
          valueSuffix="%"
          onRangeChange={setValue}
          onRangeChangeComplete={log('onRangeChangeComplete')}
        />
        <RangeSlider label="Stacked" layoutVertical max={10} value={3} displayedValue="Thin" showValue />
        <RangeSlider label="Disabled" disabled value={1} />
      </>
    )
  },
  IncrementDecrementScaler: function ScalerSample({ log }) {
    const [value, setValue] = useState(1)
    // Logs the value before the step, then moves by one. At 11, step(1) sets 12, and
    // disableIncrement then stops the button at the slider's max.
    const step = (by: number) => () => {
      log(by > 0 ? 'onIncrement' : 'onDecrement')(value)
      setValue(value + by)
    }
    return (
      <IncrementDecrementScaler
        label="Width"
        min={1}
        max={12}
        value={value}
        showValue
        valueSuffix=" px"
        showIncrementControls
        disableDecrement={value === 1}
        disableIncrement={value === 12}
        onDecrement={step(-1)}
        onIncrement={step(1)}
        onRangeChange={setValue}
      />
    )
  },
  ColorPalette: function PaletteSample({ log }) {
    // Written in capitals although the palette has '#ff0000': swatches are compared as parsed
    // colours, not as text.
    const [color, setColor] = useState('#FF0000')
    return (
      <>
        <ColorPalette
          selectedColor={color}
          disableTransparent={false}
          onColorDidClick={(chosen) => {
            log('onColorDidClick')(chosen)
            setColor(chosen)
          }}
        />
        <ColorPalette alpha={0.5} selectedColor="transparent" />
      </>
    )
  },
  ColorPickerInput: function PickerSample() {
    // Lower case, like the values that ColorPickerInput reports, while the palette writes the same
    // colour as '#01748D'.
    const [color, setColor] = useState('#01748d')
    return <ColorPickerInput color={color} onColorChange={({ value }) => setColor(value)} />
  },
  DnD: function DnDSample({ log }) {
    const [items, setItems] = useState(['One', 'Two', 'Three'])
    // Dropping "One" on "Three" exchanges the two and gives Three, Two, One. The items serve as
    // keys and are found by their text, so they must be unique.
    const handleDrop = (dragged: CardElement, target: CardElement) => {
      const [from, to] = [dragged.props.item!, target.props.item!]
      log('onDrop')(from, to)
      setItems((now) => now.map((item) => (item === from ? to : item === to ? from : item)))
    }
    return (
      <Cards>
        {items.map((item) => (
          <DraggableCard
            key={item}
            item={item}
            enableDraggingPreview
            canReceiveDrop={(dragged: CardElement) => dragged.props.item !== item}
            onDrop={handleDrop}
          />
        ))}
        <FixedCard item="Refuses all" canReceiveDrop={() => false} />
        <SourceCard item="Takes nothing" onDrop={handleDrop} />
      </Cards>
    )
  },
  // Drops are only logged here; the two cards keep their places, so no state is needed.
  DnDWrapper: ({ log }) => (
    <Cards>
      {['Left', 'Right'].map((item) => (
        <WrappedCard
          key={item}
          item={item}
          onDrop={(dragged: CardElement, target: CardElement) => log('onDrop')(dragged.props.item, target.props.item)}
        />
      ))}
    </Cards>
  ),
  // Has no cards of its own, since Cards already puts DnDContext to use in the two samples before
  // it.
  DnDContext: () => <p>The root around the cards above; it adds dragging by finger.</p>,
}

export default gallery
