/** The order of names in the Library: case and accents don't count, and 2 comes before 10. */
export const LIBRARY_NAME_ORDER = new Intl.Collator('en', { sensitivity: 'base', numeric: true })
