const SIZE = { MIN: { COL_COUNT: 4 }, MAX: { COL_COUNT: 6, ROW_COUNT: 5 } }

/** The fewest columns with which the cards stay below the most rows. An upright stage has as many rows as others columns. */
export function getPelmanismGrid(cardCount: number, isUpright: boolean): { colCount: number; rowCount: number } {
  let colCount = SIZE.MIN.COL_COUNT
  while (colCount < SIZE.MAX.COL_COUNT && Math.ceil(cardCount / colCount) >= SIZE.MAX.ROW_COUNT) colCount++
  const rowCount = Math.ceil(cardCount / colCount)
  return isUpright && colCount > rowCount ? { colCount: rowCount, rowCount: colCount } : { colCount, rowCount }
}
