import { type PackNode, PackTree } from '../packs/builder/PackTree.tsx'

/** A course above its units, and those above their resources, each with their number. */
export class CourseTree extends PackTree {
  override childrenLabel({ objectType, items: { length } }: PackNode): string {
    const { unitLabel, unitsLabel, resourceLabel, resourcesLabel } = this.lang.course.builder.tree
    const [one, several] = objectType === 'COURSE' ? [unitLabel, unitsLabel] : [resourceLabel, resourcesLabel]
    return `${length} ${length === 1 ? one : several}`
  }
}
