/** The built-in step that times a song's lyrics. */
export const ALIGN_LYRICS_ACTION = 'align_lyrics'
