/*
 * Holds a card whose components can be observed, and carries out the edits that the older screens
 * ask for. Plain components are wrapped and tied to the card by `adopt`, and changes go through
 * `set`. The order of the `components` array is the order of the layers, so whatever changes an
 * ordinal or adds a component must call `_resetOrdinal` afterwards. Neighbouring layers are found
 * by their index in that array. Resizing, new media and the plain forms rest on functions that
 * work on plain cards.
 */
import { COMPONENT_TYPE } from '#foundation/constants/COMPONENT_TYPE.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Size } from '#foundation/utils/geometry.ts'
import { type ObservableRecord, setHolder } from '#ui-kit/legacy/core/ObservableRecord.ts'
import { addMedia, type MediaResource } from '../commands/addMedia.ts'
import type { ComponentStyles, NewComponent } from './Component.ts'
import { isSegmentCard } from './cardKinds.ts'
import { getCardSize } from './cardSizes.ts'
import { LegacyComponentModel } from './LegacyComponentModel.ts'
import { copyAsNew, givenFields, LegacyModel } from './LegacyModel.ts'
import type { Card, CardStyles, NewCard } from './Lesson.ts'
import { isInk, resizeCard } from './operations/resizeCard.ts'
import { readPixels } from './readPixels.ts'

export const LEGACY_CARD_EVENT = { COMPONENTS_REORDERED: 'componentsReordered' } as const

/**
 * In card pixels, to the right and down, so that a copy doesn't cover its original.
 */
const DUPLICATE_OFFSET = 15
const LINE_ENDS = ['x1', 'x2', 'y1', 'y2'] as const
/** A card keeps the resource of these even when it lies outside. */
const PAGE_TYPES = new Set<unknown>(['flash', 'simulation', 'three_d_model', 'html', 'htm', 'webpage', 'web'])
/**
 * These are placed by their two ends and not by `top` and `left`, so a shift must move the ends.
 * They are matched against the `url` of the blob.
 */
const OPEN_SHAPES = new Set(['line', 'hline', 'vline', 'pointer', 'dual_pointer'])

/** A card as the older screens observe it. Its components are kept sorted, the backmost first. */
export class LegacyCardModel extends LegacyModel {
  declare id?: string
  declare transientId?: string
  declare ordinal: number
  declare name?: string
  declare layoutName?: string
  declare isTeacherCard: boolean
  declare segment: { id?: string } | null
  declare teacherCard?: { id?: string } | null
  declare trackSortSeq?: number
  declare tracks: LegacyCardModel[]
  declare styles: ObservableRecord & CardStyles
  declare components: LegacyComponentModel[]

  /**
   * Given fields come after the defaults and win over them. Tracks and components come last, since
   * they must replace the plain lists with models; they are sorted at the end because a card may
   * list them in any order.
   */
  override init(fields: object): void {
    const { components = [], tracks = [], ...given } = givenFields(fields) as NewCard
    super.init({
      segment: null,
      isTeacherCard: true,
      autoSend: true,
      notes: null,
      visible: true,
      ordinal: Date.now(),
      styles: { backgroundColor: '', backgroundImage: '' },
      ...given,
      tracks: tracks.map((track) => new LegacyCardModel(track)),
      components: components.map((component) => this.adopt(component)),
    })
    this._resetOrdinal()
  }

  override toJSON(): NewCard {
    return super.toJSON()
  }

  isSegment(): boolean {
    return isSegmentCard(this.toJSON())
  }

  getSize(): Size {
    return getCardSize(this)
  }

  getAspectRatio(): number {
    const { width, height } = this.getSize()
    return width / height
  }

  /**
   * The resized components are matched to the models by index, so `resizeCard` must keep their
   * number and order.
   */
  setSize(width: number, height: number): void {
    const resized = resizeCard(this.toJSON() as Card, { width, height })
    this._wrapMultiAction(() => {
      this.set('styles', resized.styles)
      resized.components.forEach(({ styles, blob }, index) => {
        this.components[index]?.set('styles', styles)
        this.components[index]?.set('blob', blob)
      })
    })
  }

  setBackgroundImage(path: string): void {
    // `set` replaces the styles as a whole, so the present ones are spread first to keep the rest.
    this.set('styles', { ...this.styles.toJSON(), backgroundImage: `url(${path})`, backgroundSize: '100% 100%' })
  }

  clearBackground(): void {
    this.set('styles', { ...this.styles.toJSON(), backgroundImage: '', backgroundColor: '' })
  }

  /** One without an ordinal goes in front. */
  addComponent(component: LegacyComponentModel | NewComponent): LegacyComponentModel {
    const added = this.adopt(component)
    // Normally the present time, which exceeds the ordinals given earlier. If the frontmost layer
    // is already at or past it, as when two are added within one millisecond, the new one gets
    // that ordinal plus 1.
    added.ordinal ??= Math.max(Date.now(), (this.components.at(-1)?.ordinal ?? 0) + 1)
    this.set('components', [...this.components, added])
    this._resetOrdinal()
    return added
  }

  addText(content: string, styles: ComponentStyles = {}): LegacyComponentModel {
    return this.addComponent({ type: COMPONENT_TYPE.TEXT, styles, blob: { content } })
  }

  addMedia(address?: string, type?: string, styles?: ComponentStyles, resource?: MediaResource) {
    // An external resource is dropped unless the type is a page type: for `web` it is passed on as
    // not external, and so kept. For a type that yields no component, such as `zip`, nothing is
    // added and the result is undefined.
    const isKept = !resource?.external || PAGE_TYPES.has(type)
    const component = addMedia(address, type, styles, { ...resource, external: !isKept })
    return component && this.addComponent(component)
  }

  /**
   * A group may name a member by its id or, before it has one, by its transient id. The result
   * follows the layers from back to front, not the order of the names.
   */
  getGroupComponents(group: LegacyComponentModel): LegacyComponentModel[] {
    const names: unknown[] = group.blob.components ?? []
    return this.components.filter(
      (one) => one !== group && (names.includes(one.id) || names.includes(one.blob.transientId)),
    )
  }

  setGroupComponents(group: LegacyComponentModel, members: LegacyComponentModel[]): void {
    // Must come before the names are read: a member with neither id would leave the group with an
    // undefined name.
    for (const { id, blob } of members) if (!id && !blob.transientId) blob.set('transientId', generateHouseId(false))
    const names = members.map(({ id, blob }) => id ?? blob.transientId)
    group.blob.set('components', names)
  }

  /**
   * The copy loses its ordinal, so it goes in front, and its target and transient ids, so that it
   * doesn't answer to the names of the original.
   */
  duplicateComponent(component: LegacyComponentModel, keepPosition = false): LegacyComponentModel {
    const { ordinal: _, blob: { targetId: __, transientId: ___, ...blob } = {}, ...fields } = component.clone()
    const styles = keepPosition ? fields.styles : shifted(fields.styles ?? {}, OPEN_SHAPES.has(blob.url ?? ''))
    const copy = new LegacyComponentModel({ ...fields, styles, blob, isDuplicate: true })
    if (component.isGroup()) {
      // The copied blob still names the original members until `setGroupComponents` replaces them.
      // Members are copied from back to front and added before the group, so they keep their order
      // among themselves and the group ends in front of them.
      const members = this.getGroupComponents(component).map((member) => this.duplicateComponent(member, keepPosition))
      this.setGroupComponents(copy, members)
    }
    this.addComponent(copy)
    // The mark is there only while the copy is being added, so that listeners to the addition can
    // tell a duplicate from a new component.
    delete copy.isDuplicate
    return copy
  }

  /**
   * Goes halfway between the two layers below: with 30, 40 and 50, the front one gets 35. With a
   * single layer below, 40 gets 30 - 5 = 25; the backmost stays.
   */
  sendBackwards(component: LegacyComponentModel): void {
    this.moveLayer(component, (layer) => {
      const [below, next] = [layer(-1), layer(-2)]
      return below === undefined ? undefined : next ? Math.floor((below + next) / 2) : below - 5
    })
  }

  /**
   * Goes halfway between the two layers above: with 30, 40 and 50, the back one gets 45. The
   * present time stands in for a missing second layer, and is the new ordinal of a component that
   * is already in front.
   */
  bringForward(component: LegacyComponentModel): void {
    this.moveLayer(component, (layer) => {
      const above = layer(1)
      return above === undefined ? Date.now() : Math.floor((above + (layer(2) ?? Date.now())) / 2)
    })
  }

  /**
   * One less than the backmost: with 30, 40 and 50, the front one gets 29. What is already at the
   * back stays.
   */
  sendToBack(component: LegacyComponentModel): void {
    this.moveLayer(component, (layer) => (layer(-1) === undefined ? undefined : (this.components[0]?.ordinal ?? 0) - 1))
  }

  clone(): NewCard {
    return copyAsNew(JSON.parse(JSON.stringify(this))) as NewCard
  }

  /** The plain card; optimised, it holds its ink only in the shorter of its two forms. */
  optimizeComponents(hasAnnotationData = false, optimise = false): NewCard {
    const card = this.toJSON()
    if (!optimise) return card
    const components = (card.components ?? []).filter((component) => hasAnnotationData || !component.fromPPT)
    const ink = components.filter(isInk)
    // Compares lengths as text: 500 characters of `annotationData` lose against a short scribble,
    // so the component stays and the text goes. If the text is only "x", the scribble is left out
    // instead.
    const keepsInk =
      !hasAnnotationData && ink.length > 0 && (card.annotationData?.length ?? 0) > JSON.stringify(ink).length
    if (keepsInk) delete card.annotationData
    card.components = keepsInk ? components : components.filter((component) => !isInk(component))
    if (card.flattenedCardUrl) card.styles = { ...card.styles, backgroundImage: card.flattenedCardUrl }
    return card
  }

  /**
   * Sorts the array in place. A missing ordinal counts as 0, and equal ordinals keep their order,
   * so the one added later stays in front.
   */
  _resetOrdinal(): void {
    this.components.sort((a, b) => (a.ordinal ?? 0) - (b.ordinal ?? 0))
  }

  private adopt(component: LegacyComponentModel | NewComponent): LegacyComponentModel {
    // A model is taken as it is, not copied, and gets this card as its holder.
    const model = component instanceof LegacyComponentModel ? component : new LegacyComponentModel(component)
    setHolder(model, this, 'components')
    return model
  }

  /** The rule gets the ordinals of the layers by their distance from the component. */
  private moveLayer(
    component: LegacyComponentModel,
    rule: (layer: (distance: number) => number | undefined) => number | undefined,
  ): void {
    const index = this.components.indexOf(component)
    if (index < 0) return
    const readOrder = () => this.components.map(({ id, ordinal }) => ({ id, ordinal }))
    // Read before the change, because the rule needs the old neighbours and listeners get both
    // orders.
    const oldOrder = readOrder()
    this._wrapMultiAction(() => {
      // Beyond either end of the list the rule gets undefined, which differs from the 0 of a layer
      // without an ordinal.
      const ordinal = rule((distance) => oldOrder[index + distance] && (oldOrder[index + distance]?.ordinal ?? 0))
      // An undefined ordinal means that the component stays; the event is sent all the same.
      if (ordinal !== undefined) component.set('ordinal', ordinal)
      this._resetOrdinal()
      this.trigger(LEGACY_CARD_EVENT.COMPONENTS_REORDERED, { oldOrder, order: readOrder() })
    })
  }
}

/**
 * A box at left 100 gets the text "115px", with fractions cut off first; the ends of a line become
 * plain numbers.
 */
function shifted(styles: ComponentStyles, isOpenShape: boolean): ComponentStyles {
  const moved = isOpenShape
    ? LINE_ENDS.map((end) => [end, readPixels(styles[end]) + DUPLICATE_OFFSET])
    : (['top', 'left'] as const).map((side) => [side, `${Math.trunc(readPixels(styles[side])) + DUPLICATE_OFFSET}px`])
  return { ...styles, ...Object.fromEntries(moved) }
}
