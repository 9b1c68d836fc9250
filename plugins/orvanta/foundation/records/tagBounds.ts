/** Letters of all tags of one thing, with the commas between them. */
export const LONGEST_TAGS = 2000

/** How many more can be typed. */
export const roomForTags = (tags: string): number => Math.max(0, LONGEST_TAGS - tags.length - 1)
