import { restUrl } from '#common/shell/restUrl.ts'
import { ajax } from './ajax.ts'
import { authService } from './authService.ts'
import { tenantService } from './tenantService.ts'

export interface TeacherClass {
  id: string
  title: string
  /** It tells the class from another of its title. */
  displayName: string
  studentsCount?: number
  subject?: { title?: string }
}

/** The teacher's classes. */
export const classService = {
  getUserClasses: (): Promise<TeacherClass[]> => askSchool('staff/getLoggedInUserSections', {}),

  /** With the list of its students. */
  getClassDetails: (sectionId: string): Promise<TeacherClass> =>
    askSchool('section/findFullyLoadedSectionById', { sectionId }),
}

function askSchool<Data>(path: string, data: object): Promise<Data> {
  return authService.whileSignedIn(() => ajax.post({ url: restUrl(tenantService.tenant, path), data }))
}
