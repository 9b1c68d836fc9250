/** HTML's own: the name of an attribute may hold any other. */
export const BLANK = String.raw`[\t\n\f\r ]`
/** What may stand before an attribute in a clean tag. The value of another can end as if it began there: `title=" src="`. */
export const OTHERS = String.raw`(?:${BLANK}[^\t\n\f\r =<>]+(?:="[^"<>]*")?)*?`
