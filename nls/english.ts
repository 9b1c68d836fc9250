import names from '../plugins/orvanta/strings/en-US/names.json' with { type: 'json' }
import strings from './strings.json' with { type: 'json' }

/** The shell's own texts, and the names of subjects, which a school sends in English. */
export const english = { ...strings, names: { subjects: names.subjects } }
