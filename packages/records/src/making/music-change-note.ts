/** How the note of a Redo begins that asks for other music and nothing else. */
export const MUSIC_CHANGE_NOTE = 'Change the music to '

export function isMusicChangeNote(note: string): boolean {
  return note.startsWith(MUSIC_CHANGE_NOTE)
}

/** How the note names a track: its file's name without the ending. */
export function trackTitle(fileName: string): string {
  return fileName.replace(/\.[a-z\d]{1,8}$/i, '')
}
