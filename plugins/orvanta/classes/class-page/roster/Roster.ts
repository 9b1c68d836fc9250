/*
 * Holds the records of a class together with the sort direction and the selected id, and derives
 * the sorted list and the selected student from them. Each change puts a new array in place of the
 * old one; observers rely on that, and so does a running read, which thereby notices that its
 * answer is out of date.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { onceAtATime } from '#foundation/events/onceAtATime.ts'
import { compareNames } from '#foundation/locale/compareNames.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import type { SectionRecord, StudentRecord } from '#tenant-server/contract/classes.ts'
import { SectionService } from '../services/SectionService.ts'

/** The students of one class, as its roster lists them. */
export class Roster {
  classDetail: SectionRecord
  sortDirection: 'ASC' | 'DESC' = 'ASC'
  selectedId: string | undefined = undefined
  private records: StudentRecord[]
  /** Reads again what has changed meanwhile. */
  private readonly read = onceAtATime(async () => {
    const before = this.records
    const { studentDTOs = [] } = await SectionService.findFullyLoadedSectionById(this.classDetail.id)
    // Compares identity, not contents: any change made during the request has left another array
    // here, and storing this answer would undo it.
    if (this.records !== before) return this.read()
    // After an await the code is no longer part of an action, so the write needs one of its own.
    runInAction(() => (this.records = studentDTOs))
  })

  constructor(classDetail: SectionRecord) {
    this.classDetail = classDetail
    this.records = classDetail.studentDTOs ?? []
    // References are enough, as records are replaced and not changed in place. Bound methods let
    // the list pass toggleSort on as it is.
    makeAutoObservable<this, 'records'>(
      this,
      { classDetail: observableRef, records: observableRef },
      { autoBind: true },
    )
  }

  get students(): StudentRecord[] {
    // toSorted makes a copy, so the reverse below leaves records alone.
    const sorted = this.records.toSorted(byLastName)
    return this.sortDirection === 'ASC' ? sorted : sorted.reverse()
  }

  get selected(): StudentRecord | undefined {
    return this.records.find(({ id }) => id === this.selectedId)
  }

  /** Also brings the students' pictures. A whole class may enrol at once: one read follows the other. */
  async reloadRosterData(): Promise<void> {
    try {
      await this.read()
    } catch (failure) {
      // The students read before stay listed.
      showRefusal(failure, lang.class.list.loadError)
    }
  }

  select(id?: string): void {
    this.selectedId = id
  }

  toggleSort(): void {
    this.sortDirection = this.sortDirection === 'ASC' ? 'DESC' : 'ASC'
  }

  addStudents(students: StudentRecord[]): void {
    // Newcomers replace records with the same id: a and b, joined by a newer b and c, become a,
    // newer b, c.
    this.records = [...this.records.filter(({ id }) => !students.some((added) => added.id === id)), ...students]
  }

  updateStudent(student: StudentRecord): void {
    this.addStudents([student])
  }

  removeStudent(id: string): void {
    this.records = this.records.filter((student) => student.id !== id)
  }
}

export function byLastName(a: StudentRecord, b: StudentRecord): number {
  // A later name counts only when the earlier ones compare as equal; a missing user name sorts as
  // an empty one.
  return (
    compareNames(a.lastName, b.lastName) ||
    compareNames(a.firstName, b.firstName) ||
    compareNames(a.userName ?? '', b.userName ?? '')
  )
}
