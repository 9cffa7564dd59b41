/** How the note of a Redo begins that asks for other music and nothing else. */
export const MUSIC_CHANGE_NOTE = 'Change the music to '

export function isMusicChangeNote(note: string): boolean {
  return note.startsWith(MUSIC_CHANGE_NOTE)
}
