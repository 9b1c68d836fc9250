/*
 * Fits the general pack builder to courses, whose root holds units, which in turn hold resources.
 * The menu entries lead to the functions below: each finds the container, starts a request through
 * `CourseService`, if need be after the user has chosen an item, and hands the promise to `add`.
 * That shows the new member in the tree, or a notice if the request failed.
 */
import { objectTypesOf } from '#drive/services/componentTypes.ts'
import { SOURCE_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { SEPARATOR } from '#ui-kit/elements/buttons/MenuItemFilter.ts'
import { emptyMemberEntries, showAttachFailure, sourceOf } from '../packs/builder/addingMembers.ts'
import type { BuilderSetup } from '../packs/builder/BuilderSetup.ts'
import type { PackBuilder } from '../packs/builder/PackBuilder.ts'
import type { PackNode } from '../packs/builder/PackTree.tsx'
import { PACK_TYPES, UNIT_MEMBERS } from '../packs/memberTypes.ts'
import type { Member } from '../packs/packRecords.ts'
import { CourseService } from './CourseService.ts'
import { CourseTree } from './CourseTree.ts'
import { isExternalUnit } from './isExternalUnit.ts'

/**
 * A function, so that the texts are looked up at each use and not once when the module loads.
 */
const texts = () => lang.course.builder

export const COURSE_SETUP: BuilderSetup = {
  objectTypes: ['COURSE'],
  headerClass: 'course-builder',
  texts,
  blankName: () => texts().tree.properties,
  formTitles: () => ({ COURSE: texts().courseTitle, UNIT: texts().unitTitle }),
  editableTypes: [...objectTypesOf('ORVANTA'), ...PACK_TYPES],
  canReset: ({ objectType }) => objectType === 'COURSE' || objectType === 'UNIT',
  Tree: CourseTree,
  actionList() {
    const { menu } = texts()
    // These entries all get the same `capable` test below, which turns them down while the course
    // itself is the node, since resources belong in units.
    const inUnits = [{ text: menu.fromDrive, run: chooseResource }, ...emptyMemberEntries(menu)]
    return [
      { type: 'header', text: menu.unitTitle },
      { text: menu.fromAnotherCourse, run: chooseUnit },
      { text: menu.createNewUnit, run: createUnit },
      { text: SEPARATOR },
      { type: 'header', text: menu.resourceTitle },
      ...inUnits.map((entry) => ({ ...entry, capable: ({ objectType }: PackNode) => objectType !== 'COURSE' })),
    ]
  },
  fetch: CourseService.fetchCourseDetail,
  create: CourseService.createCourse,
}

function createUnit(builder: PackBuilder): Promise<void> {
  const { root } = builder.leftPanel
  // Counts from 1: in a course of three units the new one gets 4, both in its name and as its
  // place.
  const sortSeq = root.items.length + 1
  const unit = { name: stringFormat(texts().unit.untitledUnit, sortSeq), duration: 1, sortSeq }
  return add(builder, root, CourseService.createUnit(unit, root.id))
}

function chooseUnit(builder: PackBuilder): void {
  const { root } = builder.leftPanel
  // Folders can be opened on the way to a unit, but only units can be selected.
  const accessibleFolderTypes = ['COURSE', 'CATEGORY', 'MICRO_COMMUNITY']
  const options = {
    selectable: 'single',
    selectableFilters: ['UNIT'],
    contentFilters: ['UNIT', ...accessibleFolderTypes],
    accessibleFolderTypes,
    providerFilters: [SOURCE_TYPES.USER_DRIVE, SOURCE_TYPES.MICRO_COMMUNITY, SOURCE_TYPES.USER_COMMUNITY],
    itemFilters: [root.id],
  }
  builder.choose(options, ([unit]) => {
    // A unit from elsewhere is copied together with what it holds, one from the same place only
    // shallowly. Both functions take the same arguments and use no `this`, so they can be picked
    // like values.
    const copy = isExternalUnit(unit!, builder.entity!)
      ? CourseService.addExternalUnitToCourse
      : CourseService.addUnitToCourse
    return add(builder, root, copy(root.id, unit!.id, root.items.length))
  })
}

function chooseResource(builder: PackBuilder, node: PackNode): void {
  // Settled before the chooser opens, so the resource goes into this unit whatever is selected by
  // the time the user has chosen.
  const unit = builder.leftPanel.containerAt(node)
  const accessibleFolderTypes = ['COURSE', 'UNIT', 'CATEGORY']
  const options = {
    selectable: 'single',
    selectableFilters: UNIT_MEMBERS,
    contentFilters: [...UNIT_MEMBERS, ...accessibleFolderTypes],
    accessibleFolderTypes,
    ...sourceOf(builder.entity!),
  }
  builder.choose(options, ([item]) =>
    add(builder, unit, CourseService.addResourceToUnit(unit.id, item!.id, unit.items.length)),
  )
}

/**
 * Takes a request that is already under way. A failure ends here in a notice, so the returned
 * promise gives callers no sign of it.
 */
async function add(builder: PackBuilder, container: PackNode, adding: Promise<Member>): Promise<void> {
  try {
    // Awaiting inside the `try` is what brings a rejected request to the `catch`; the tree is
    // touched only after the request has succeeded.
    builder.showAdded(container, await adding)
  } catch (failure) {
    showAttachFailure(failure, texts().attachItem.fail)
  }
}
