import { ajax, restUrl } from './ajax.ts'
import { tenantService } from './tenantService.ts'

export interface TeacherClass {
  id: string
  title: string
  studentsCount?: number
  subject?: { title?: string }
}

/** The teacher's classes. */
export const classService = {
  getUserClasses: (): Promise<TeacherClass[]> =>
    ajax.post({ url: restUrl(tenantService.tenant, 'staff/getLoggedInUserSections'), data: {} }),

  /** With the list of its students. */
  getClassDetails: (sectionId: string): Promise<TeacherClass> =>
    ajax.post({
      url: restUrl(tenantService.tenant, 'section/findFullyLoadedSectionById'),
      data: { sectionId },
    }),
}
