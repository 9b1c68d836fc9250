import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type PackNode, PackTree } from '../packs/builder/PackTree.tsx'

/** A course above its units, and those above their resources, each with their number. */
export class CourseTree extends PackTree {
  /** The number comes last, since a plural that follows it would need another form for 2 and 5 in many languages. */
  override childrenLabel({ objectType, items }: PackNode): string {
    const { unitsLabel, resourcesLabel } = this.lang.course.builder.tree
    return stringFormat(this.lang.core.labelled, objectType === 'COURSE' ? unitsLabel : resourcesLabel, items.length)
  }
}
