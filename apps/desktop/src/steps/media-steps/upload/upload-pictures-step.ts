import { stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { parseChecksReport } from '@vellora/records/checks/checks-report.ts'
import { readVersionWords } from '@vellora/records/checks/words/version-words.ts'
import { type MadePicture, parseMadePictures } from '@vellora/records/compositions/pictures/made-pictures.ts'
import { parseMadeReel, reelFactsOf } from '@vellora/records/compositions/pictures/picture-reel.ts'
import { asSentence, sentence } from '@vellora/records/core/sentence.ts'
import { sumOf } from '@vellora/records/core/sums.ts'
import { sheetChecks } from '@vellora/records/post-sheet/check-sheet.ts'
import type { VersionFacts } from '@vellora/records/post-sheet/upload-finish.ts'
import { PICTURES_NOT_CHECKED, parseUploadPicturesStep } from '@vellora/records/steps/upload-pictures-step.ts'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { wordingOf } from '../../../base/worded-error.ts'
import { sizeIfThere } from '../../../files/file-size.ts'
import type { PicturesToSend, PostUpload } from '../../../post-upload/post-upload.ts'
import { readJournal } from '../../../runner/journal-file.ts'
import { readJsonFile } from '../../../runner/read-json-file.ts'
import { inPostFolder } from '../../../runner/run-step.ts'
import type { StepContext, StepExecutor } from '../../../runner/run-types.ts'
import { readMade, settingsOf, writeJson } from '../../../runner/step-io.ts'
import { refuseSameAgain } from './same-again.ts'
import { bytesSent, forTheRunner, journalFacts, type PostToUpload } from './sending.ts'

const NOT_CHECKED: VersionFacts['checks'] = Array.from({ length: 5 }, () => ({
  passed: true,
  reason: PICTURES_NOT_CHECKED,
  notRun: true,
}))

export type UploadPicturesDeps = {
  readonly upload: Pick<PostUpload, 'sendPictures'>
  readonly post: PostToUpload
}

/** Sends a made picture Post to the online service, with its Reel if it has one. */
export function uploadPicturesStep({ upload, post }: UploadPicturesDeps): StepExecutor {
  return async (step, context) => {
    const { postFolder, output, signal } = context
    const { inputs } = settingsOf(step, parseUploadPicturesStep)
    const made = await readMade(postFolder, inputs.pictures, "the pictures' manifest", parseMadePictures)
    const words = await readMade(postFolder, inputs.words, "the Post's words", readVersionWords)
    const checks = inputs.report
      ? sheetChecks(await readMade(postFolder, inputs.report, "the Checks' report", parseChecksReport))
      : NOT_CHECKED
    const reel = inputs.reel ? await reelToSend(inPostFolder(postFolder, inputs.reel), context) : undefined
    const journal = await readJournal(postFolder)
    const pictures = await unchangedFiles(dirname(inPostFolder(postFolder, inputs.pictures)), made.pictures)
    const files = reel ? [...pictures, reel.file] : pictures
    const keepHandedIn = await refuseSameAgain(postFolder, post, files, words)
    await context.recordSize({ unit: 'bytes', count: sumOf(made.pictures.map(({ bytes }) => bytes)) })

    const { postId, version } = post
    const { state, confirmedAt } = await forTheRunner(
      upload.sendPictures({
        postId,
        version,
        pictures,
        picturesSay: made.pictures.map(({ says = '' }) => says),
        reel,
        facts: { lengthSeconds: null, checks, words, ...journalFacts(journal, post) },
        signal,
        onProgress: bytesSent(context.reportProgress),
      }),
    )
    await keepHandedIn()
    await writeJson(output, { postId, version, state, confirmedAt, pictures: pictures.length })
  }
}

/** The pictures' paths, once each is seen to be the file that was made and checked. */
async function unchangedFiles(folder: string, pictures: readonly MadePicture[]): Promise<readonly string[]> {
  for (const [index, { file, bytes }] of pictures.entries()) {
    const named = sentence('Picture {number} of the Post ({file})', { number: index + 1, file })
    const { size } = await stat(join(folder, file)).catch((cause: unknown) => {
      throw new PermanentStepFailure(
        sentence('{named} is not there any more: {problem}', {
          named,
          problem: asSentence(wordingOf(cause)),
        }),
        { cause },
      )
    })
    if (size !== bytes)
      throw new PermanentStepFailure(
        sentence('{named} is {size} bytes, not the {bytes} it was made as.', { named, size, bytes }),
      )
  }
  return pictures.map(({ file }) => join(folder, file))
}

/** A Reel that can't be used holds no Post back: the pictures go out without it. */
async function reelToSend(manifest: string, { recordNote }: StepContext): Promise<PicturesToSend['reel']> {
  async function without(why: string): Promise<undefined> {
    await recordNote(`The Post is sent without a Reel: ${why}`)
  }

  const read = parseMadeReel(await readJsonFile(manifest, "the Reel's manifest"))
  if (!read.ok) return without(read.problems.join(' '))
  const reel = read.value
  if (!reel.made) return undefined
  const file = join(dirname(manifest), reel.file)
  const size = await sizeIfThere(file)
  if (size === undefined) return without(`${reel.file} is gone.`)
  if (size !== reel.bytes)
    return without(`${reel.file} is ${size} bytes, not the ${reel.bytes} it was made as.`)
  return { file, facts: reelFactsOf(reel) }
}
