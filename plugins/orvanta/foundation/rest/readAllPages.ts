import type { RestEnvelope } from './RestEnvelope.ts'

/** A whole list that the school answers page by page. Its pages count from 0. */
export async function readAllPages<Row>(
  readPage: (pageNumber: number) => Promise<Pick<RestEnvelope<Row[]>, 'data' | 'hasNextPage'>>,
): Promise<Row[]> {
  const rows: Row[] = []
  for (let pageNumber = 0; ; pageNumber++) {
    const { data = [], hasNextPage } = await readPage(pageNumber)
    rows.push(...data)
    if (!hasNextPage) return rows
  }
}
