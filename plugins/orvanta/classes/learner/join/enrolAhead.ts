import { StudentService } from '../../class-page/services/StudentService.ts'

/**
 * Puts a signed-in student on the list of the class whose code they have typed before its lesson. Gives the class's name,
 * unless they were on the list before.
 */
export async function enrolAhead(code: string): Promise<string | undefined> {
  const { data: own = [] } = await StudentService.listClasses()
  const { id, title } = await StudentService.enroll(code)
  return own.some((section) => section.id === id) ? undefined : title
}
