/*
 * Speaks a step's narration with the Chatterbox add-on and checks the result by ear before keeping
 * it. The narration goes into a scratch folder and is spoken whole as take 1, the transcriber
 * hears that track, and pieces without a clean take are spoken again under a new seed. Takes
 * gather per piece, and the part kept of each is joined into one voice, which FFmpeg slows or
 * quickens if a tempo other than 1 is set. Hearing is optional: without it the step still makes a
 * voice, from first takes alone. The tracks live in the scratch folder, so joining must happen
 * before that folder's callback ends.
 */
import { randomInt } from 'node:crypto'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { mediaInput } from '@vellora/records/core/media-input.ts'
import {
  CHATTERBOX_ADDON,
  CHATTERBOX_AUTO_LANGUAGE,
  parseChatterboxVoiceStep,
} from '@vellora/records/steps/tools/chatterbox-voice-step.ts'
import { hearSentence, narrationLanguage } from '@vellora/records/steps/tools/spoken-sentence.ts'
import type { HeardWord } from '@vellora/records/timings/word-timings.ts'
import type { AddonFolders } from '../../addons/run/addon-python.ts'
import type { AddonPlace } from '../../addons/run/chatterbox-check.ts'
import { messageOf } from '../../base/error-message.ts'
import { PermanentStepFailure } from '../../base/permanent-step-failure.ts'
import { discard } from '../../files/move-and-remove.ts'
import { inScratchFolder } from '../../files/work-folders.ts'
import { argv } from '../../programs/argv.ts'
import { type FfmpegPrograms, findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { STOPPED } from '../../programs/program-failures.ts'
import { runToEnd } from '../../programs/run-to-end.ts'
import type { StepContext, StepExecutor } from '../../runner/run-types.ts'
import { settingsOf } from '../../runner/step-io.ts'
import {
  type ChatterboxSpeech,
  chatterboxJoinCommand,
  chatterboxVoiceCommand,
} from '../addon-programs/addon-commands.ts'
import {
  bestTake,
  type ChatterboxPiece,
  type ChatterboxTake,
  keptLines,
  keptPart,
  type ProgressLine,
  type SpokenPiece,
  speakingAgainLine,
  wordsWithin,
} from './chatterbox-takes.ts'
import { chatterboxRunner, noVoice, type RunChatterbox } from './run-chatterbox.ts'
import { narrationOf } from './step-narration.ts'
import { transcribeWords } from './transcribe-words.ts'
import { languageName, TRANSCRIBER_HEARS, transcriberProgram } from './transcriber.ts'
import { logTranscriber } from './transcriber-log.ts'

/**
 * An implementation may reject: `listen` turns that into an unchecked voice, unless the step was
 * stopped.
 */
type Hear = (
  file: string,
  how: { readonly language: string; readonly work: string; readonly signal: AbortSignal },
) => Promise<readonly HeardWord[]>

export type ChatterboxVoiceDeps = {
  readonly addons?: AddonFolders | undefined
  readonly ffmpeg?: FfmpegPrograms
  /** 1 leaves the pace as it was spoken. */
  readonly tempo?: number
  readonly hear?: Hear
  readonly environment?: NodeJS.ProcessEnv
  readonly timeoutMs?: number
}

/**
 * What the helpers of one run share. `work` is the scratch folder, so none of this may be used
 * after its callback has ended.
 */
type Speaking = Pick<StepContext, 'signal' | 'reportProgress'> & {
  readonly place: AddonPlace
  readonly work: string
  readonly language: string
  readonly run: RunChatterbox
  readonly hear: Hear
}

/** A listening track, with the pieces on it. */
type Track = { readonly file: string; readonly pieces: readonly SpokenPiece[] }

const CHATTERBOX_TIMEOUT_MS = 2 * 60 * 60_000
const CHATTERBOX_TEMPO = 1
const TEMPO_TIMEOUT_MS = 10 * 60_000
/**
 * Counts the passes after the first, so a piece is spoken at most three times.
 */
const MOST_REPEATS = 2
/** Leaves room for the piece's number, which Chatterbox adds to the seed. */
const SEEDS_BELOW = 2 ** 31 - 10_000
const NARRATION_FILE = 'narration.txt'

/** Chatterbox sometimes goes on after a sentence, so each is heard, said again if need be, and cut where it ends. */
export function chatterboxVoiceStep(deps: ChatterboxVoiceDeps = {}): StepExecutor {
  const { addons, environment, tempo = CHATTERBOX_TEMPO, hear = builtInHearing } = deps
  return async (step, context) => {
    const { output, signal, reportProgress } = context
    const asked = settingsOf(step, parseChatterboxVoiceStep).language
    const narration = await narrationOf(step, context)
    // Runs outside the `try`, so a missing add-on fails the step without discarding what is
    // already at `output`.
    const place = { ...chatterboxIn(addons), environment }
    // Settled once, because the same language goes to Chatterbox, to the transcriber and to the
    // comparison with the script.
    const language = asked === CHATTERBOX_AUTO_LANGUAGE ? narrationLanguage(narration) : asked
    try {
      await inScratchFolder('vellora-chatterbox-', async work => {
        await writeFile(join(work, NARRATION_FILE), narration)
        const run = chatterboxRunner(deps.timeoutMs ?? CHATTERBOX_TIMEOUT_MS, signal)
        const speaking = { place, work, language, run, hear, signal, reportProgress }
        // FFmpeg cannot write over the file it is reading, so a voice that still needs its pace is
        // joined in the scratch folder first.
        const spoken = tempo === 1 ? output : join(work, 'spoken.wav')
        await joinBestTakes(speaking, await speakUntilClean(speaking), spoken)
        if (tempo !== 1) await setPace(spoken, tempo, deps.ffmpeg, context)
      })
    } catch (error) {
      // A failed or stopped run may have written part of the voice, which must not be left looking
      // like a result.
      await discard(output)
      throw error
    }
  }
}

function chatterboxIn(addons: AddonFolders | undefined): AddonPlace {
  const folder = addons?.folders[CHATTERBOX_ADDON]
  if (addons && folder !== undefined) return { root: addons.root, folder }
  throw new PermanentStepFailure(
    'Chatterbox is not installed on this Computer, so Vellora cannot make the voice with it. Install it from Add-ons, then make this step again.',
  )
}

/**
 * Repeats only the pieces that still lack a clean take, and hands on every piece with all its
 * takes, even if some never came out clean.
 */
async function speakUntilClean(speaking: Speaking): Promise<readonly ChatterboxPiece[]> {
  const first = await speakAll(speaking)
  let words = await listenFirst(speaking, first)
  let pieces = withTakes([], first, words, speaking.language)
  // Missing `words` end the loop: with nothing heard, no take could be found clean and each pass
  // would speak everything again.
  for (let pass = 1; words && pass <= MOST_REPEATS; pass++) {
    // A take without `heard` counts as unclear too.
    const unclear = pieces.filter(piece => !bestTake(piece).heard?.clean)
    if (unclear.length === 0) break
    // `randomInt` leaves out its upper bound, so the highest seed is 2,147,473,647, and adding a
    // piece number up to 10,000 stays within 2,147,483,647.
    const seed = randomInt(1, SEEDS_BELOW)
    logTranscriber(speakingAgainLine(unclear, seed))
    // Take 1 belongs to `speakAll`, so pass 1 writes take 2. Reusing a number would overwrite a
    // track that earlier takes still point into.
    const track = await speak(speaking, pass + 1, { only: unclear.map(({ number }) => number), seed })
    words = await listen(speaking, track)
    pieces = withTakes(pieces, track, words, speaking.language)
  }
  return pieces
}

/**
 * Speaks the whole narration and insists on getting every piece. Later passes need no such check,
 * since a piece missing from them keeps its earlier takes.
 */
async function speakAll(speaking: Speaking): Promise<Track> {
  const { reportProgress } = speaking
  let expected = 0
  reportProgress({ note: 'Chatterbox is getting ready to speak' })
  const track = await speak(speaking, 1, {}, ({ line, of }) => {
    expected = of
    // Capped, so that a line number beyond the total cannot push the bar past full.
    const done = Math.min(line, of)
    reportProgress({ fill: done / of, note: `Chatterbox has spoken part ${done} of ${of}` })
  })
  const placed = track.pieces.length
  // Comes before the comparison below, which would let 0 pieces pass if no progress line had set
  // `expected`.
  if (placed === 0) throw noVoice('Chatterbox ended well but said where none of the parts of its voice are.')
  // The voice would silently lack a sentence.
  if (placed < expected) {
    throw noVoice(
      `Chatterbox ended well but said where only ${placed} of the ${expected} parts of its voice are.`,
    )
  }
  return track
}

/**
 * Collects the pieces while the program runs, so the list is complete only once `run` has
 * resolved.
 */
async function speak(
  { place, work, language, run }: Speaking,
  take: number,
  again: Pick<ChatterboxSpeech, 'only' | 'seed'>,
  onLine?: (line: ProgressLine) => void,
): Promise<Track> {
  const out = join(work, `take-${take}.wav`)
  const textFile = join(work, NARRATION_FILE)
  const pieces: SpokenPiece[] = []
  await run(
    await chatterboxVoiceCommand({ ...place, ...again, textFile, out, language, listening: true }),
    out,
    line => {
      // A line may carry progress without a piece; `onLine` is told of both kinds.
      if (line.piece) pieces.push(line.piece)
      onLine?.(line)
    },
  )
  return { file: out, pieces }
}

/**
 * Decides once whether this voice can be checked at all. `undefined` skips the repeats in
 * `speakUntilClean`.
 */
async function listenFirst(speaking: Speaking, track: Track): Promise<readonly HeardWord[] | undefined> {
  const { language, reportProgress } = speaking
  if (!TRANSCRIBER_HEARS.includes(language)) {
    logTranscriber(
      `${languageName(language)} can't be checked word by word here, so each part of Chatterbox's voice is only kept to its longest.`,
    )
    return undefined
  }
  reportProgress({ fill: 1, note: "Chatterbox's voice is being checked against the script" })
  return listen(speaking, track)
}

/** Returns `undefined` when the hearing failed, which is no reason to go without a voice. */
async function listen({ hear, language, work, signal }: Speaking, { file }: Track) {
  try {
    // The `await` matters: a bare `return` would let a rejection slip past this `catch`.
    return await hear(file, { language, work: join(work, 'hearing'), signal })
  } catch (error) {
    // A stop has to end the step, and it may show in the signal or only in the error's message.
    // Other errors merely cost the check.
    if (signal.aborted || messageOf(error) === STOPPED) throw error
    logTranscriber(
      `The built-in transcriber could not hear Chatterbox's voice, so each part of it is only kept to its longest, not to its sentence. The transcriber said: ${messageOf(error)}`,
    )
    return undefined
  }
}

/**
 * Adds a track's takes to the pieces known so far without changing the earlier list. If piece 3
 * has a take from track 1 and track 2 speaks it again, it ends with two takes, while pieces absent
 * from track 2 stay as they were.
 */
function withTakes(
  earlier: readonly ChatterboxPiece[],
  { file, pieces }: Track,
  words: readonly HeardWord[] | undefined,
  language: string,
): readonly ChatterboxPiece[] {
  const byNumber = new Map(earlier.map(piece => [piece.number, piece]))
  for (const piece of pieces) {
    const { number, text, breath, from, to } = piece
    // `words` covers the whole track, so it is narrowed to this piece's stretch before being
    // compared with its text.
    const heard = words && hearSentence(text, wordsWithin(piece, words), language)
    const take: ChatterboxTake = { file, from, to, ...(heard && { heard }) }
    const known = byNumber.get(number)
    byNumber.set(
      number,
      known ? { ...known, takes: [...known.takes, take] } : { number, text, breath, takes: [take] },
    )
  }
  // The join follows this order, so it must be the order of the script.
  return [...byNumber.values()].sort((one, other) => one.number - other.number)
}

async function joinBestTakes(
  { place, work, run }: Speaking,
  pieces: readonly ChatterboxPiece[],
  out: string,
) {
  for (const line of keptLines(pieces)) logTranscriber(line)
  const plan = join(work, 'plan.json')
  // The plan names one part per piece, in script order; the join command reads it from the scratch
  // folder.
  await writeFile(plan, JSON.stringify({ pieces: pieces.map(keptPart) }))
  await run(await chatterboxJoinCommand({ ...place, plan, out }), out)
}

async function setPace(
  spoken: string,
  tempo: number,
  programs: FfmpegPrograms | undefined,
  { output, signal, reportProgress }: StepContext,
): Promise<void> {
  reportProgress({ fill: 1, note: "Chatterbox's voice is being set to a calm pace" })
  // `atempo` changes the speed but not the pitch: at 0.9, 9 seconds become 10. The result is mono
  // 16-bit PCM, and the bitexact and metadata flags keep encoder tags out of the file.
  const args = argv`-y -v error ${mediaInput(spoken)} -af atempo=${tempo} -ac 1 -c:a pcm_s16le -map_metadata -1
    -fflags +bitexact -flags:a +bitexact ${output}`
  try {
    const { ffmpeg } = programs ?? findFfmpeg()
    await runToEnd("Setting Chatterbox's voice to its pace", ffmpeg, args, {
      signal,
      timeoutMs: TEMPO_TIMEOUT_MS,
    })
  } catch (cause) {
    // A stop and a failure already worded for the user pass unchanged; anything else goes to the
    // log and is replaced by a message that can be shown.
    if (signal.aborted || cause instanceof PermanentStepFailure) throw cause
    logTranscriber(`Setting Chatterbox's voice to its pace failed: ${messageOf(cause)}`)
    throw new PermanentStepFailure(
      'Chatterbox spoke the narration, but FFmpeg could not set it to its pace. What it said is in the making log. Making this step again may fix it.',
      { cause },
    )
  }
}

const builtInHearing: Hear = async (file, { language, work, signal }) => {
  const program = transcriberProgram()
  // Later passes hear in the same folder, and `recursive` keeps an existing one from being an
  // error.
  await mkdir(work, { recursive: true })
  // `small.en` knows only English and so takes no language; the multilingual `small` is told which
  // one to expect.
  const transcriber = language === 'en' ? { model: 'small.en' } : { model: 'small', language }
  return transcribeWords({ program, file, transcriber, work, signal, forChecks: true })
}
