/** A school at which people teach. One server may hold several, as a district does. */
export interface SchoolRecord {
  id: string
  name: string
  city: string
  postalCode: string
}

/** Without an id it is one that the search didn't find. */
export type ChosenSchool = Omit<SchoolRecord, 'id'> & { id?: string }

export const SCHOOL_LIMITS = { name: 100, city: 100, postalCode: 20, perPerson: 20 }
