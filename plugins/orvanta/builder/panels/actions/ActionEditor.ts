import { makeAutoObservable, observableRef } from 'mobx'
import {
  CARD_NAVIGATION,
  COMPONENT_ORDER,
  getCardTargetId,
  getRuntime,
  hasAnchor,
} from '#lesson/model/actions/runtime.ts'
import type { BuilderAction, Component } from '#lesson/model/Component.ts'
import {
  type ActionChange,
  type BuilderActionType,
  ComponentActionsCodec as Codec,
} from '#lesson/model/ComponentActionsCodec.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Card, Lesson } from '#lesson/model/Lesson.ts'
import { ACTION_LISTS, listedComponents, type PickMode, pickModesOf, updateDecorations } from './actionLists.ts'

export type SoundKind = 'success' | 'failure'

/** What an action of each kind starts as. */
const FRESH: Record<BuilderActionType, BuilderAction> = {
  NONE: {},
  ANCHOR: { anchor: { enabled: true } },
  REORDER: { reorder: { order: COMPONENT_ORDER.SEND_TO_FRONT } },
  SHOW_AND_HIDE: { showAndHide: {} },
  DRAG_AND_DROP: { dragAndDrop: {} },
  CLONE_ON_DRAG: { cloneOnDrag: { enabled: true } },
  GO_TO_CARD: { goToCard: { nav: CARD_NAVIGATION.NEXT } },
}

/** One component's action while it is edited. The panel, the stage and the carousel all work on it. */
export class ActionEditor {
  actionType: BuilderActionType
  /** Replaced at every change. It keeps what was chosen for other kinds, of which only the present one is saved. */
  action: BuilderAction
  /** The list that a component goes to when it is pressed on the stage. */
  pickMode: PickMode | '' = ''
  isPickingCard = false
  /** A save was refused, as the action would do nothing. */
  actionError = false
  /** It was saved, or given up by its teacher. */
  private isDone = false
  private readonly wasAnchorOnly: boolean
  private readonly readLesson: () => Lesson
  private readonly cardId: string
  private readonly componentId: string
  /** The stored action, from which this one was made. */
  private readonly loaded: string | undefined
  /** The ids of what it shows and what hides itself at the start, as in older lessons. Once saved, this action hides it. */
  private readonly hidingThemselves: string[]

  constructor(readLesson: () => Lesson, cardId: string, componentId: string) {
    this.readLesson = readLesson
    this.cardId = cardId
    this.componentId = componentId
    this.loaded = JSON.stringify(this.component?.blob.actions)
    const { actionType, action } = Codec.read(this.component)
    this.wasAnchorOnly = actionType === 'NONE' && hasAnchor(getRuntime(this.component))
    this.actionType = this.wasAnchorOnly ? 'ANCHOR' : actionType
    this.action = action
    const others = this.listed('show').filter((one) => one.id !== componentId && Codec.hidesItself(one))
    this.hidingThemselves = others.map(({ id }) => id)
    for (const one of others) Codec.addHiddenFirstComponentModel(action, one)
    makeAutoObservable(this, { action: observableRef }, { autoBind: true })
  }

  get lesson(): Lesson {
    return this.readLesson()
  }

  /** Nothing once a co-editor has removed it; so with the component. */
  get card(): Card | undefined {
    return findCardById(this.lesson, this.cardId)
  }

  get component(): Component | undefined {
    return this.card?.components.find(({ id }) => id === this.componentId)
  }

  end(): void {
    this.isDone = true
  }

  /** Its panel was closed by a press beside it, and opens again for the same component. */
  goesOn({ id, blob }: Component): boolean {
    return !this.isDone && id === this.componentId && JSON.stringify(blob.actions) === this.loaded
  }

  get decorations() {
    return updateDecorations(this, this.componentId, this.card?.components ?? [])
  }

  get targetCard(): Card | undefined {
    return this.lesson.cards.find((card) => getCardTargetId(card) === Codec.getGoToCardId(this.action))
  }

  listed(mode: PickMode): Component[] {
    return listedComponents(mode, this.action, this.card?.components ?? [])
  }

  /** A kind with lists begins by picking for its first. */
  setActionType(actionType: BuilderActionType): void {
    this.actionType = actionType
    this.change({ ...FRESH[actionType], ...this.action })
    this.pickMode = pickModesOf(actionType)[0] ?? ''
    this.isPickingCard = false
  }

  togglePickMode(mode: PickMode): void {
    this.pickMode = this.pickMode === mode ? '' : mode
  }

  pickComponentModel(component: Component): void {
    // Nothing can be dropped on itself.
    if (!this.pickMode || (this.pickMode === 'drag' && component.id === this.componentId)) return
    const action = { ...this.action }
    ACTION_LISTS[this.pickMode].add(action, component)
    // Who has something shown by a tap wants to have it hidden before, but for what is to be tapped.
    if (this.pickMode === 'show' && component.id !== this.componentId)
      Codec.addHiddenFirstComponentModel(action, component)
    this.change(action)
  }

  isHiddenUntilThen(component: Component): boolean {
    return Codec.getChosenComponents(Codec.getHiddenFirstComponentModels(this.action), [component]).length > 0
  }

  hideUntilThen(component: Component, isHidden: boolean): void {
    const action = { ...this.action }
    const edit = isHidden ? Codec.addHiddenFirstComponentModel : Codec.removeHiddenFirstComponentModel
    edit(action, component)
    this.change(action)
  }

  handleRemoveSelectObject(mode: PickMode, component: Component): void {
    const action = { ...this.action }
    ACTION_LISTS[mode].remove(action, component)
    if (mode === 'show') Codec.removeHiddenFirstComponentModel(action, component)
    this.change(action)
  }

  /** Sets options of one kind of action. */
  setOptions<Kind extends keyof BuilderAction>(kind: Kind, options: BuilderAction[Kind]): void {
    this.change({ ...this.action, [kind]: { ...this.action[kind], ...options } })
  }

  setNavigation(nav: string): void {
    this.setOptions('goToCard', { nav, cardId: undefined })
    this.isPickingCard = nav === CARD_NAVIGATION.CARD
  }

  startPickingCard(): void {
    this.isPickingCard = true
  }

  pickCard(card: Card): void {
    const teacherCard = findCardById(this.lesson, card.teacherCard?.id)
    this.setOptions('goToCard', { cardId: getCardTargetId(teacherCard ?? card) })
    this.isPickingCard = false
  }

  /** `localPath` is where the desktop shell keeps the file. Without an address the sound is removed. */
  setSound(kind: SoundKind, address?: string, localPath?: string): void {
    const sound = address
      ? { ...Codec.setEffectSound(address), ...(localPath && { _localPath: localPath }) }
      : undefined
    this.setOptions('dragAndDrop', { [kind]: sound })
  }

  /** The changes that store the action; nothing, and the error, where it would do nothing. */
  write(): ActionChange[] | undefined {
    const { actionType, card, component } = this
    this.actionError = this.isEmpty
    if (this.actionError || !card || !component) return undefined
    // Writing keeps an anchor as it is, but here the anchor itself is what the teacher chooses or gives up.
    const isAboutAnchor = actionType === 'ANCHOR' || this.wasAnchorOnly
    const written = isAboutAnchor ? { ...component, blob: { ...component.blob, actions: undefined } } : component
    const components = card.components.map((one) => (one === component ? written : one))
    const changes = Codec.write(actionType, this.action, this.lesson, { ...card, components }, written)
    for (const one of components) {
      if (this.hidingThemselves.includes(one.id) && !this.staysHidden(one)) Codec.writeWithoutHiding(changes, card, one)
    }
    return changes
  }

  /** Another button shows it, too, and its tick isn't taken off here. */
  private staysHidden(one: Component): boolean {
    const isListed = this.actionType === 'SHOW_AND_HIDE' && this.listed('show').includes(one)
    if (isListed && !this.isHiddenUntilThen(one)) return false
    const others = this.card?.components.filter(({ id }) => id !== this.componentId && id !== one.id) ?? []
    return others.some((other) => listedComponents('show', Codec.read(other).action, [one]).length > 0)
  }

  private get isEmpty(): boolean {
    const { actionType, action } = this
    if (actionType === 'GO_TO_CARD') return Codec.getGoToCardType(action) === CARD_NAVIGATION.CARD && !this.targetCard
    if (actionType === 'SHOW_AND_HIDE' && action.showAndHide?.hideOnPlay) return false
    const modes = pickModesOf(actionType)
    return modes.length > 0 && modes.every((mode) => this.listed(mode).length === 0)
  }

  private change(action: BuilderAction): void {
    this.action = action
    this.actionError = false
  }
}
