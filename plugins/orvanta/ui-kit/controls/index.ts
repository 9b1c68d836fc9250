export { ColorPalette, type ColorPaletteProps, PALETTE_COLORS } from './ColorPalette.tsx'
export { ColorPickerInput, type ColorPickerInputProps } from './ColorPickerInput.tsx'
export {
  DnD,
  DnDContext,
  type DnDElement,
  type DnDOptions,
  type DnDProps,
  type DnDState,
  DnDWrapper,
} from './dnd/index.ts'
export { IncrementDecrementScaler, type IncrementDecrementScalerProps } from './IncrementDecrementScaler.tsx'
export { RangeSlider, type RangeSliderProps } from './RangeSlider.tsx'
