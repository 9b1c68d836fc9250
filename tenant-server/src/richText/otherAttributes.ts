/** What may stand before an attribute in a clean tag. The value of another can end as if it began there: `title=" src="`. */
export const OTHERS = String.raw`(?:\s[^\s=<>]+(?:="[^"<>]*")?)*?`
