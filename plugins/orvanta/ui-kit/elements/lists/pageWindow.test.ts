/*
 * Runs pageWindow with visible set to 4, so five buttons come back where there are enough pages,
 * and the window stays five wide at either end.
 */
import { expect, test } from 'vitest'
import { pageWindow } from './pageWindow.ts'

test.each([
  [{ first: 1, last: 10, current: 1 }, [1, 2, 3, 4, 5]],
  [{ first: 1, last: 10, current: 5 }, [3, 4, 5, 6, 7]],
  [{ first: 1, last: 10, current: 10 }, [6, 7, 8, 9, 10]],
  [{ first: 1, last: 3, current: 2 }, [1, 2, 3]],
  [{ first: 1, last: 0, current: 0 }, []],
  [{ first: 0, last: 10, current: 0 }, [0, 1, 2, 3, 4]],
  [{ first: 0, last: 10, current: 10 }, [6, 7, 8, 9, 10]],
  [{ first: 0, last: 0, current: 0 }, [0]],
] as const)('%o', (pages, buttons) => {
  // For pages 1 to 10 with 10 current, the end is cut to 10 and the start moves back to 6.
  expect(pageWindow({ ...pages, visible: 4 })).toEqual(buttons)
})
