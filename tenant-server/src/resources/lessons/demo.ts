/*
 * Builds one ready lesson on fractions and stores it in the name of the seeded teacher. Small
 * makers at the bottom turn words, boxes and colours into components, `card` numbers these and
 * opens them as a card, and `withAction` writes a builder action into a card that is already open.
 * Ids tie the steps together: `text` and `shape` give a component its id at once, so that an
 * action can name it later.
 */
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { read } from '#lesson/model/actions/builderActions.ts'
import { write } from '#lesson/model/actions/writeActions.ts'
import { applyChanges } from '#lesson/model/applyChanges.ts'
import type { BuilderAction, Component, ComponentStyles, NewComponent } from '#lesson/model/Component.ts'
import type { Card, NewCard } from '#lesson/model/Lesson.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import pizza from './pizza.svg?raw'
import { storeLesson } from './storeLesson.ts'

/**
 * The boxes below are laid out by hand for this size, so another one would need new positions on
 * each card.
 */
const SIZE = { width: 1280, height: 720 }
const [NAVY, BLUE, PALE, ORANGE, GREEN] = ['#1d2b4f', '#2f6fed', '#e4edff', '#f08a24', '#1f9d6b']

type Box = [left: number, top: number, width: number, height: number]

/** The teacher's lesson "Fractions", open to her colleagues. */
export function addDemoLesson({ db, files, now, teacherId }: DemoSchool): void {
  // Acts one day before the seed's `now`: 24 × 60 × 60,000 is 86,400,000 milliseconds. The
  // teacher's account has to exist by then.
  const teacher = { db, now: now - 24 * 60 * 60_000, user: findUser(db, teacherId)!, newId: generateHouseId }
  // Comes before the cards, because the title card needs the id of the stored file.
  const picture = files.add(pizza, { type: 'image/svg+xml', name: 'pizza.svg', ownerId: teacherId })
  const cards = [
    segment('What is a fraction?'),
    titleCard(picture.id),
    partsCard(),
    questionCard(),
    segment('Comparing fractions'),
    numberLineCard(),
    sortingCard(),
  ]
  const description = 'Equal parts, naming fractions, and comparing them with one half.'
  const lesson = {
    name: 'Fractions',
    description,
    tags: 'fractions,number',
    styles: { cardAspectRatio: '16:9' },
    cards,
  }
  // The lesson must be stored first: opening it to colleagues changes the entry that this returns.
  updateEntry(teacher, storeLesson(teacher, lesson), { openCollaboration: true })
}

function titleCard(resourceId: string): Card {
  const url = downloadPath(resourceId)
  return card('Ask who has shared a pizza lately. How did they make it fair?', [
    text('<strong>Fractions</strong>', [90, 230, 600, 120], 88),
    text('Equal parts of a whole', [94, 360, 600, 60], 40, BLUE),
    { type: 'image', styles: at([740, 130, 460, 460]), blob: { url, resourceId }, resource: { id: resourceId } },
  ])
}

function partsCard(): Card {
  // Each part begins where the one before ends: 160, 400, 640 and 880, up to 1120. Parts 0 to 2
  // are blue, which makes the three quarters of the text below.
  const parts = [0, 1, 2, 3].map((part) =>
    shape('rect', [160 + part * 240, 220, 240, 170], part < 3 ? BLUE : '#ffffff'),
  )
  return card('The denominator counts all equal parts, the numerator those that are shaded.', [
    heading('Three of four equal parts'),
    ...parts,
    text(`${formula('\\frac{3}{4}')} of the bar is blue.`, [160, 460, 960, 150], 56),
  ])
}

function questionCard(): Card {
  // Both leave room in their corner for the builder's marks of an action.
  const button = shape('roundedRect', [160, 470, 460, 90], ORANGE, '<strong>Show the answer</strong>')
  const answer = text(`${formula('\\frac{2}{5}')} are green.`, [640, 440, 480, 150], 56, GREEN, 'center')
  const counters = [0, 1, 2, 3, 4].map((index) =>
    shape('circle', [160 + index * 200, 220, 160, 160], index < 2 ? GREEN : PALE),
  )
  const asked = card('Collect answers first, then tap the button.', [
    heading('What fraction is green?'),
    ...counters,
    button,
    answer,
  ])
  // One map serves three times: the answer is what gets hidden, what the button shows, and what is
  // hidden at first.
  const named = { [answer.id]: true }
  const hidden = withAction(asked, answer, { showAndHide: { hideComponentModels: named } })
  // Starts from `hidden`, not from `asked`, or the answer's own action would be lost.
  const shown = withAction(hidden, button, {
    showAndHide: { showComponentModels: named, hiddenFirstComponentModels: named },
  })
  // Five parts of 192 fill the same 960 as the bar of the card before. They stay white for
  // students to shade.
  const bar = [0, 1, 2, 3, 4].map((part) => shape('rect', [160 + part * 192, 260, 192, 200], '#ffffff'))
  return { ...shown, tracks: [card('', [heading('Shade three fifths of the bar'), ...bar])] }
}

function numberLineCard(): Card {
  const labels = ['0', formula('\\frac{1}{4}'), formula('\\frac{1}{2}'), formula('\\frac{3}{4}'), '1']
  // A mark and its label share a centre at 200 + index × 220. For one half, index 2, the mark
  // spans 638 to 642 and the label 580 to 700, both around 640.
  const marks = labels.flatMap((label, index) => [
    shape('rect', [198 + index * 220, 330, 4, 44], NAVY),
    text(label, [140 + index * 220, 395, 120, 110], 40, NAVY, 'center'),
  ])
  // A ring around one half that looks drawn by hand. The angle runs from -2 to about 4.67, a
  // little more than a full turn, while the radius grows by a tenth, so the ends overlap without
  // meeting. Step 0 gives the point 612, 317.
  const ring = Array.from({ length: 41 }, (_, step) => {
    const [angle, grown] = [step / 6 - 2, 1 + step / 400]
    return { x: Math.round(640 + 68 * grown * Math.cos(angle)), y: Math.round(415 + 108 * grown * Math.sin(angle)) }
  })
  // Without the first point, `step` is the index of the point before: 41 points make 40 pieces,
  // each from `ring[step]` to `point`.
  const points = ring.slice(1).map((point, step) => ({ type: 'curve', radius: 5, points: [ring[step]!, point] }))
  return card('One half is the landmark: is a fraction to its left or to its right?', [
    heading('Fractions on a number line'),
    shape('rect', [200, 350, 880, 4], NAVY),
    ...marks,
    { type: 'scribble', blob: { __groups: [{ fill: ORANGE, fine: 0, opacity: 1, points }] } },
  ])
}

function sortingCard(): Card {
  const basket = shape('roundedRect', [160, 380, 960, 250], PALE, 'Greater than one half')
  // The order matters to the action below, which picks tiles 1 and 3, two thirds and five sixths,
  // as the right ones.
  const tiles = ['1/4', '2/3', '3/8', '5/6'].map((name, index) =>
    shape('roundedRect', [200 + index * 240, 200, 160, 110], '#ffffff', `<strong>${name}</strong>`),
  )
  const sorting = card('Two thirds and five sixths belong in the box.', [
    heading('Drag into the box what belongs there'),
    basket,
    ...tiles,
  ])
  return withAction(sorting, basket, {
    dragAndDrop: { componentModels: { [tiles[1]!.id]: true, [tiles[3]!.id]: true } },
  })
}

/**
 * Gives a new card in which one component has the action. `write` may answer with changes for
 * several components, so each one of the card gets those under its own id, or none. The component
 * must be on the card itself, not on a student card in its `tracks`.
 */
function withAction(card: Card, { id }: Component, action: BuilderAction): Card {
  // The type is read back from the action through a component made up for this, so callers needn't
  // name it.
  const { actionType } = read({ type: '', blob: { actions: { builder: action } } })
  const written = write(actionType, action, undefined, card, card.components.find((one) => one.id === id)!)
  const changesOf = (one: Component) =>
    written.find(({ componentModel }) => componentModel.id === one.id)?.changes ?? []
  return {
    ...card,
    components: card.components.map((one) => ({ ...one, blob: applyChanges(one.blob, changesOf(one)) })),
  }
}

function segment(name: string): NewCard {
  const styles = { ...SIZE, backgroundImage: 'url(images/defaultbg.jpg)', backgroundSize: '100% 100%' }
  return { type: 'SEGMENT', name, visible: true, isTeacherCard: false, styles }
}

/**
 * Ordinals go up in tens in the order given: 10, 20, 30. Empty notes stay empty instead of
 * becoming an empty paragraph.
 */
function card(notes: string, components: NewComponent[]): Card {
  return openCard({
    type: 'TEACHER',
    visible: true,
    autoSend: true,
    notes: notes && `<p>${notes}</p>`,
    styles: { ...SIZE, backgroundColor: '#ffffff', backgroundImage: '' },
    components: components.map((component, index) => ({ ...component, ordinal: (index + 1) * 10 })),
  })
}

const at = ([left, top, width, height]: Box): ComponentStyles => ({ left, top, width, height })
const heading = (words: string) => text(`<strong>${words}</strong>`, [90, 60, 1100, 80], 52)
const formula = (latex: string) => `<span class="mathquill-embedded-latex">${latex}</span>`

function paragraph(html: string, size: number, color: string, align: string): string {
  return `<p style="text-align: ${align};"><span style="font-size: ${size}px; color: ${color};">${html}</span></p>`
}

function text(html: string, box: Box, size: number, color = NAVY, align = 'left'): Component {
  return {
    id: generateHouseId(),
    type: 'text',
    styles: at(box),
    blob: { content: paragraph(html, size, color, align) },
  }
}

function shape(url: string, box: Box, fill: string, label?: string): Component {
  // Navy shapes are the thin lines of the number line: a border of 3 would blur their width of 4.
  const styles = { ...at(box), fill, stroke: NAVY, strokeWidth: fill === NAVY ? 0 : 3 }
  return {
    id: generateHouseId(),
    type: 'shape',
    styles,
    blob: { url, content: label && paragraph(label, 32, NAVY, 'center') },
  }
}
