import type { ComponentType } from 'react'
import type { EditHandlers } from '#lesson/commands/sendEdit.ts'

/** What a bar hands to each of its tools. */
export interface LessonToolProps extends EditHandlers {
  onNavigate?(direction: string): unknown
  onOpen?(): unknown
  onExit?(): unknown
}

/** The lesson tools by name. The place of one that isn't listed stays empty. */
const family: Partial<Record<string, ComponentType<LessonToolProps>>> = {}

interface LessonToolGroupsProps extends LessonToolProps {
  /** Of the tools' names; false stands for one that isn't offered now. */
  groups: readonly (readonly (string | false | undefined)[])[]
}

/** A bar of lesson tools. A group without any isn't drawn. */
export function LessonToolGroups({ groups, ...props }: LessonToolGroupsProps) {
  const filled = groups.map((names) => names.filter((name) => name && family[name]) as string[])
  return (
    <div className="ov-lesson-tools-toolbar">
      {filled
        .filter((names) => names.length > 0)
        .map((names) => (
          <div key={names.at(-1)} className="ov-lesson-tools-group">
            {names.map((name) => {
              const Tool = family[name]!
              return <Tool key={name} {...props} />
            })}
          </div>
        ))}
    </div>
  )
}
