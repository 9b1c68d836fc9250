/** An activity of a type or theme that this version doesn't know. */
export class UnsupportedActivity extends Error {}
