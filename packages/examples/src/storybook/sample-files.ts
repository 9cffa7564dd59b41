/*
 * Joins the sample texts of all steps into one table and hands them out by path, with an error for
 * a path that is not in it.
 */
import { ownValue } from '@vellora/records/core/own-value.ts'
import { DIRECTOR_SAMPLES } from './samples/director.ts'
import { IDEA_SAMPLES } from './samples/idea.ts'
import { PICTURE_SAMPLES } from './samples/pictures.ts'
import { PUBLISHER_SAMPLES } from './samples/publisher.ts'
import { SOUND_SAMPLES } from './samples/sound.ts'
import { WRITER_SAMPLES } from './samples/writer.ts'

/**
 * Where two sets hold the same path, the later one wins without a warning, so paths must differ
 * between them.
 */
const FILES: Readonly<Record<string, string>> = {
  ...IDEA_SAMPLES,
  ...WRITER_SAMPLES,
  ...PICTURE_SAMPLES,
  ...DIRECTOR_SAMPLES,
  ...SOUND_SAMPLES,
  ...PUBLISHER_SAMPLES,
}

/** The text of one of the files that the Raradevir Example is made from. */
export function hollowfernFiles(path: string): string {
  const text = ownValue(FILES, path)
  // Compared with undefined, so that a file with an empty text would still count as found.
  if (text === undefined) throw new Error(`The Raradevir Example has no file ${path}.`)
  return text
}
