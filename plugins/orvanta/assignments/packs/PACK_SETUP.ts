/*
 * Supplies the builder with what is particular to packs: their texts, tree, menu entries and the
 * calls that fetch and create them. The drive entry of the menu opens a chooser through the
 * builder, attaches what was chosen in one request and has the builder show the members that were
 * stored. It needs an entity to be loaded, since the pack itself settles where members may come
 * from.
 */
import type { ListedItem } from '#drive/list/prepareItem.ts'
import { objectTypesOf } from '#drive/services/componentTypes.ts'
import { lang } from '#foundation/locale/lang.ts'
import { localizeEnvelope } from '#foundation/rest/localizeEnvelope.ts'
import { emptyMemberEntries, showAttachFailure, sourceOf } from './builder/addingMembers.ts'
import type { BuilderSetup } from './builder/BuilderSetup.ts'
import type { PackBuilder } from './builder/PackBuilder.ts'
import { PackTree } from './builder/PackTree.tsx'
import { LearningPackService, toAttachRequest } from './LearningPackService.ts'
import { PACK_MEMBERS, PACK_TYPES } from './memberTypes.ts'

/**
 * A function, so that the texts are looked up at each use and not while the module loads.
 */
const texts = () => lang.pack.builder

export const PACK_SETUP: BuilderSetup = {
  objectTypes: PACK_TYPES,
  headerClass: 'learning-pack-builder',
  texts,
  blankName: () => texts().tree.blankLearningPackLbl,
  formTitles: () => Object.fromEntries(PACK_TYPES.map((type) => [type, texts().tree.properties])),
  editableTypes: objectTypesOf('ORVANTA'),
  canReset: () => true,
  Tree: PackTree,
  actionList: () => [
    { type: 'header', text: texts().menu.resourceTitle },
    { text: texts().menu.fromDrive, run: chooseResources },
    ...emptyMemberEntries(texts().menu),
  ],
  fetch: LearningPackService.fetchPackDetail,
  create: LearningPackService.createPack,
}

function chooseResources(builder: PackBuilder): void {
  const pack = builder.entity!
  const accessibleFolderTypes = ['COURSE', 'UNIT', 'CATEGORY', ...PACK_TYPES]
  const options = {
    selectable: 'multiple',
    selectableFilters: PACK_MEMBERS,
    contentFilters: [...PACK_MEMBERS, ...accessibleFolderTypes],
    accessibleFolderTypes,
    itemFilters: [pack.id],
    ...sourceOf(pack),
  }
  builder.choose(options, (items) => attach(builder, items))
}

async function attach(builder: PackBuilder, items: ListedItem[]): Promise<void> {
  const { root } = builder.leftPanel
  const { duplicate } = texts().attachItem
  // New members go after the present ones: with three in the pack, two chosen items get sortSeq 3
  // and 4.
  const requests = items.map(({ id }, index) => toAttachRequest(root.id, id, root.items.length + index))
  try {
    const results = await LearningPackService.addResourceListToPack(requests)
    // Each result carries its own error, so one refused item does not keep the others out of the
    // tree.
    for (const { errorDTO, driveEntrySlimDetailsDTO, ...member } of results) {
      if (!errorDTO) builder.showAdded(root, { ...driveEntrySlimDetailsDTO, ...member })
      else {
        localizeEnvelope(errorDTO)
        // Wrapped like a failed request, so that it can be told in the same way as the failures
        // caught below.
        showAttachFailure({ responseJSON: errorDTO }, duplicate)
      }
    }
  } catch (failure) {
    showAttachFailure(failure, duplicate)
  }
}
