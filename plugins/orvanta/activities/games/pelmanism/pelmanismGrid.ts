const SIZE = { MIN: { COL_COUNT: 4 }, MAX: { COL_COUNT: 6, ROW_COUNT: 5 } }

/** The fewest columns with which the cards stay below the most rows. */
export function getPelmanismGrid(cardCount: number): { colCount: number; rowCount: number } {
  let colCount = SIZE.MIN.COL_COUNT
  while (colCount < SIZE.MAX.COL_COUNT && Math.ceil(cardCount / colCount) >= SIZE.MAX.ROW_COUNT) colCount++
  return { colCount, rowCount: Math.ceil(cardCount / colCount) }
}
