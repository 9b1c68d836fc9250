/** The name of a frame from which a page is only printed. */
export const PRINT_FRAME = 'print-iframe'
