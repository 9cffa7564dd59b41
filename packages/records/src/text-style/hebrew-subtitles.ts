/** What libass draws Hebrew in where the words' own font has none: the computer's would be thin, or missing. */
export const HEBREW_SUBTITLES = { file: 'Rubik-Bold.ttf', tags: '\\fnRubik\\b1' } as const
