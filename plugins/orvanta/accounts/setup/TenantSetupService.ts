/*
 * Wraps the POST requests under /tenantSetup/ for bands, rosters and jobs in typed functions, and
 * offers the template for importing users as a CSV download. Lists mostly go through ask, which
 * asks for the whole envelope, while single records and the staff of jobs go through post. Nothing
 * is kept between calls.
 */
import { cellSign } from '#foundation/locale/numberSigns.ts'
import { post, postForEnvelope } from '#foundation/rest/post.ts'
import type {
  BandSet,
  JobChange,
  JobError,
  JobFilter,
  JobRecord,
  Named,
  Roster,
  RosterClass,
} from '#tenant-server/contract/setup.ts'
import { CsvDownload } from './imports/CsvDownload.ts'
import { USER_TEMPLATE } from './imports/userTemplate.ts'

/**
 * The page size sent when a caller of getBands doesn't want pages, so that one request asks for
 * the whole list.
 */
const EVERYTHING = 9999

export interface JobStaff {
  userId: string
  userName: string
}

/** The requests of the setup page that concern no single kind of entity. Pages count from 0. */
export const TenantSetupService = {
  /** The school's sets of performance bands, for all staff. */
  getBands: ({ sortField = 'title', paging = false }: { sortField?: string; paging?: boolean } = {}) =>
    ask<BandSet[]>('getBands', { sortField, pageSize: paging ? undefined : EVERYTHING }),

  _findSection: (search: { query: string; pageNumber: number; pageSize: number }) =>
    ask<RosterClass[]>('findSection', search),

  getRoster: (id: string) => post<Roster>('/tenantSetup/getRoster', { id }),

  findJob: (search: { query: string; filter: JobFilter; pageNumber: number }) => ask<JobRecord[]>('findJob', search),

  getJob: (id: string) => post<JobRecord>('/tenantSetup/getJob', { id }),

  getJobErrors: (id: string, pageNumber: number, pageSize: number) =>
    ask<JobError[]>('getJobErrors', { id, pageNumber, pageSize }),

  getJobChanges: (id: string, pageNumber: number, pageSize: number) =>
    ask<JobChange[]>('getJobChanges', { id, pageNumber, pageSize }),

  getJobTypes: () => ask<(Named & { code: string })[]>('getJobTypes'),

  getJobStaff: (query: string) => post<JobStaff[]>('/tenantSetup/getJobStaff', { query }),

  /** Staff and students have the same columns. */
  templateGenerator: () => new CsvDownload(USER_TEMPLATE, 'template.csv', cellSign()).download(true),
}

/**
 * Stands below its users, which works because they call it only once the module has been
 * evaluated. Without a body an empty object is posted.
 */
const ask = <Data>(operation: string, body: object = {}) => postForEnvelope<Data>(`/tenantSetup/${operation}`, body)
