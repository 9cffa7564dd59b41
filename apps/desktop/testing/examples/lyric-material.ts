/*
 * Gives set-ups their library material: files read from disk as they are, and a song that FFmpeg
 * mixes from spoken lines and a beat.
 */
import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { inScratchFolder } from '../../src/files/work-folders.ts'
import { argv } from '../../src/programs/argv.ts'
import { pulseSource } from '../../src/steps/music/made-sounds.ts'
import { speak } from '../stand-ins/engines/speaking.ts'
import type { LibraryFile } from './set-up.ts'

/**
 * From the start of one line to the start of the next, however long the line takes to speak.
 */
const LINE_EVERY_SECONDS = 3

/**
 * The address is a file URL, such as one built from import.meta.url; other kinds of URL throw.
 */
export async function libraryFile(address: string, type: LibraryFile['type']): Promise<LibraryFile> {
  const file = fileURLToPath(address)
  return { name: basename(file), type, bytes: await readFile(file) }
}

/** An MP3 of the lines, spoken over a beat: no freely licensed sung song was found. */
export function spokenSong(lines: readonly string[]): Promise<Uint8Array> {
  return inScratchFolder('vellora-song-', async folder => {
    const voices = lines.map((text, place) => ({ text, file: join(folder, `${place}.wav`) }))
    await Promise.all(voices.map(({ text, file }) => speak(text, file, 0.65)))
    // Input 0 is the beat, so the line at place 0 is input 1. Lines start at 500, 3500, 6500 ms
    // and so on. With normalize=0, amix doesn't turn the inputs down as their number grows.
    const graph = [
      '[0]volume=0.12[beat]',
      ...lines.map(
        (_, place) => `[${place + 1}]adelay=${500 + 1000 * LINE_EVERY_SECONDS * place}:all=1[v${place}]`,
      ),
      `[beat]${lines.map((_, place) => `[v${place}]`).join('')}amix=${lines.length + 1}:normalize=0`,
    ].join(';')
    // Three lines give 10.5 seconds of beat, which leaves 4 seconds from the start of the last
    // line.
    const beat = pulseSource(120, LINE_EVERY_SECONDS * lines.length + 1.5)
    const song = join(folder, 'song.mp3')
    await promisify(execFile)(
      'ffmpeg',
      argv`-v error -f lavfi -i ${beat} ${voices.flatMap(({ file }) => ['-i', file])} -filter_complex ${graph} ${song}`,
    )
    return readFile(song)
  })
}
