import { copyFile, mkdir } from 'node:fs/promises'
import { join, win32 } from 'node:path'
import {
  WORD_CLOUD_FONTS,
  type WordCloudFont,
  wordCloudFontFile,
  wordCloudFontName,
} from '@vellora/records/compositions/word-cloud/word-cloud-widths.ts'
import { asSentence, type Sentence, sentence } from '@vellora/records/core/sentence.ts'
import { HEBREW_SUBTITLES } from '@vellora/records/text-style/hebrew-subtitles.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { sizeIfThere } from '../../../files/file-size.ts'

const VARIABLE = 'VELLORA_WORD_CLOUD_FONTS'
const FOLDER_NAMES = {
  variable: sentence('the folder {variable} names', { variable: VARIABLE }),
  windows: asSentence('the Windows fonts folder'),
}

/** The folders in which the fonts of subtitles are looked for. */
export type WordCloudFonts = {
  /** This Computer's own fonts. */
  readonly folder?: string | undefined
  readonly folderFrom?: keyof typeof FOLDER_NAMES | undefined
  readonly shipped?: string | undefined
}

export function wordCloudFontsFromEnvironment(
  env: NodeJS.ProcessEnv = process.env,
  platform: NodeJS.Platform = process.platform,
  shippedFolder?: string,
): WordCloudFonts {
  const shipped = env.VELLORA_SHIPPED_FONTS || shippedFolder || undefined
  if (env[VARIABLE]) return { folder: env[VARIABLE], folderFrom: 'variable', shipped }
  if (platform !== 'win32') return { shipped }
  const folder = win32.join(env.SystemRoot ?? 'C:\\Windows', 'Fonts')
  return { folder, folderFrom: env.SystemRoot === undefined ? undefined : 'windows', shipped }
}

/** The first of the folders that holds a font's file. */
export async function folderWithFont(
  folders: readonly (string | undefined)[],
  font: WordCloudFont,
): Promise<string | undefined> {
  for (const folder of folders) {
    if (folder && (await sizeIfThere(join(folder, wordCloudFontFile(font)))) !== undefined) return folder
  }
  return undefined
}

export async function missingWordCloudFonts(
  { folder, shipped }: WordCloudFonts,
  wanted: readonly WordCloudFont[] = WORD_CLOUD_FONTS,
): Promise<readonly WordCloudFont[]> {
  const found = await Promise.all(wanted.map(font => folderWithFont([folder, shipped], font)))
  return wanted.filter((_, index) => found[index] === undefined)
}

/** Copies the fonts, and Hebrew's, into a folder of their own, since libass loads every file of the folder it is given. */
export async function gatherWordCloudFonts(
  { folder, shipped }: WordCloudFonts,
  into: string,
  wanted: readonly WordCloudFont[] = WORD_CLOUD_FONTS,
): Promise<void> {
  await mkdir(into, { recursive: true })
  for (const font of wanted) {
    const from = await folderWithFont([folder, shipped], font)
    if (from) await copyFile(join(from, wordCloudFontFile(font)), join(into, wordCloudFontFile(font)))
  }
  const { file } = HEBREW_SUBTITLES
  if (shipped && (await sizeIfThere(join(shipped, file))) !== undefined)
    await copyFile(join(shipped, file), join(into, file))
}

export function missingFontsFailure(
  missing: readonly WordCloudFont[],
  { folder, folderFrom, shipped }: WordCloudFonts,
): PermanentStepFailure {
  const names = missing.map(font => `${wordCloudFontName(font)} (${wordCloudFontFile(font)})`).join(', ')
  const place = folder && (folderFrom ? FOLDER_NAMES[folderFrom] : folder)
  const own = asSentence("Vellora's own fonts")
  const mend = place
    ? sentence(
        folderFrom === 'variable'
          ? 'Put the missing files in {place}, or set {variable} to another folder that has them.'
          : 'Put the missing files in {place}, or set {variable} to a folder that has them.',
        { place, variable: VARIABLE },
      )
    : sentence('Set {variable} to a folder that has them.', { variable: VARIABLE })
  return new PermanentStepFailure(
    sentence(
      "The word cloud's fonts are not all on this computer. Missing: {names}. {looked} Without the missing fonts the words would be set in some other font, so Vellora stops before it draws. {mend} Then make the Post again.",
      { names, looked: lookedIn(place, shipped === undefined ? undefined : own), mend },
    ),
  )
}

function lookedIn(place: string | Sentence | undefined, own: Sentence | undefined): Sentence {
  if (place && own) return sentence('Looked in {place} and in {own}.', { place, own })
  const one = place || own
  return one
    ? sentence('Looked in {place}.', { place: one })
    : asSentence('No fonts folder is set to look in.')
}
