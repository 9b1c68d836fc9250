/** The id of the class that the user works with, shared by the pages. */
export const ClassContextHolder: { classContext?: string } = {}
