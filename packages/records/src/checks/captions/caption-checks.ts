import { cloudWords } from '../../compositions/word-cloud/word-cloud-words.ts'
import { clamp } from '../../core/clamp.ts'
import { firstCharacters } from '../../core/cut-text.ts'
import { t, tn } from '../../core/words.ts'
import type { SafeArea } from '../../text-style/safe-area.ts'
import {
  type NarrationHole,
  narrationWords,
  wordTimingsWouldChange,
} from '../../timings/narration-alignment.ts'
import type { HeardWord } from '../../timings/word-timings.ts'
import type { Finding } from '../checks.ts'
import { EPSILON } from '../code-measures.ts'
import { places, seconds } from '../words/shown-values.ts'
import { worded } from '../words/worded.ts'
import {
  type AlignmentStep,
  align,
  differencesText,
  missingRuns,
  placeOf,
  scriptDifferencesText,
  type TimedWord,
  withoutNotes,
  withoutTail,
} from './caption-alignment.ts'
import { CAPTION_TOLERANCE, type CaptionTolerance } from './caption-tolerance.ts'
import type { ShownCaption, ShownCaptions } from './shown-captions.ts'

/** `quiet` is left out where the stretch was not measured. */
export type MeasuredHole = NarrationHole & { readonly quiet?: boolean }

export type CaptionCheckOptions = {
  readonly tolerance?: CaptionTolerance
  /** In seconds. */
  readonly narrationEnd?: number
  /** The word timings of the narration. */
  readonly voice?: readonly HeardWord[]
  readonly script?: readonly string[]
  readonly holes?: readonly MeasuredHole[]
}

type Fault = Omit<Finding, 'owner'>
type Split = (text: string) => readonly string[]

/** How long after its word begins a caption may still come up. */
const ON_SCREEN_EARLY = 0.05
const MIN_ON_SCREEN = 0.3
const SHORTEST_WORD = 0.05
const CAPTION_QUOTED = 30

/** Holds a video's captions to the safe area, to what is heard in it, and to its script. */
export function checkCaptions(
  heard: readonly HeardWord[] | undefined,
  shown: ShownCaptions,
  { safe }: { readonly safe: SafeArea },
  options: CaptionCheckOptions = {},
): readonly Finding[] {
  if (!shown.drawn) return []
  return [
    ...ownedBy('director', outsideSafeArea(shown.captions, safe)),
    ...wordFindings(heard, shown, options),
  ]
}

/** Whose fault it is when the captions and the voice differ. */
export function captionsBlame({
  tolerance = CAPTION_TOLERANCE,
  voice,
  script,
  holes = [],
}: CaptionCheckOptions): 'narration' | 'timings' | 'director' {
  if (!voice || !script) return 'director'
  const long = holes.filter(({ words }) => words.length >= tolerance.missingRun)
  if (long.some(({ quiet }) => quiet)) return 'narration'
  // Something is heard in each hole, so it was the transcriber that missed those words.
  const excusesMissing = long.length > 0 && long.every(({ quiet }) => quiet === false)
  if (voiceMissesScript(voice, script, tolerance, excusesMissing)) return 'narration'
  return wordTimingsWouldChange(voice, script.join(' ')) ? 'timings' : 'director'
}

/** The first comparison that finds something decides: the later ones would only repeat it. */
function wordFindings(
  heard: readonly HeardWord[] | undefined,
  { style, captions }: ShownCaptions,
  options: CaptionCheckOptions,
): readonly Finding[] {
  const { tolerance = CAPTION_TOLERANCE, narrationEnd, voice, script = [] } = options
  const blame = captionsBlame(options)
  const isCloud = style === 'word_cloud'
  const inCloud = isCloud && voice ? ownedBy(blame, ...checkCloud(voice, captions, tolerance)) : []
  if (inCloud.length > 0) return inCloud
  if (!heard) return ownedBy(blame, checkScript(script, captions, isCloud))

  const said = saidWords(withoutNotes(heard), captionWords)
  const shown = shownWords(captions, captionWords)
  if (said.length === 0 || shown.length === 0)
    return ownedBy('director', oneSideEmpty(said.length, shown.length))
  const steps = withoutTail(align(said, shown), narrationEnd)
  return ownedBy(
    blame,
    checkNarration(steps, tolerance) ??
      checkScript(script, captions, isCloud) ??
      checkTiming(steps, tolerance),
  )
}

function outsideSafeArea(captions: readonly ShownCaption[], safe: SafeArea): Fault | undefined {
  const { left, right, top, bottom } = safe
  const out = captions.filter(({ x, y, w, h }) => x < left || x + w > right || y < top || y + h > bottom)
  if (out.length === 0) return undefined
  return {
    ...worded(
      () =>
        tn(
          out.length,
          '{count} caption is outside the safe area.',
          '{count} captions are outside the safe area.',
        ),
      () =>
        places(out.map(({ start, text }) => `${seconds(start)} "${firstCharacters(text, CAPTION_QUOTED)}"`)),
    ),
    fix: `Keep every caption inside x ${left} to ${right} and y ${top} to ${bottom}.`,
  }
}

function oneSideEmpty(said: number, shown: number): Fault | undefined {
  if (shown > 0) {
    return {
      ...worded(() =>
        tn(
          shown,
          'No narration can be heard in the video, but its captions show {count} word.',
          'No narration can be heard in the video, but its captions show {count} words.',
        ),
      ),
      fix: 'Put the voice under the picture, so that the captions are what is said.',
    }
  }
  if (said === 0) return undefined
  return {
    ...worded(() =>
      tn(
        said,
        'The video shows no captions, but its narration says {count} word.',
        'The video shows no captions, but its narration says {count} words.',
      ),
    ),
    fix: 'Show the narration as captions, word for word.',
  }
}

function checkNarration(steps: readonly AlignmentStep[], tolerance: CaptionTolerance): Fault | undefined {
  const missing = missingRuns(steps).filter(run => run.length >= tolerance.missingRun)
  const isMisheard = hasTooManyMisheard(steps, tolerance)
  if (!isMisheard && missing.length === 0) return undefined
  return {
    ...worded(
      () => t('{differ} of {of} words differ between the narration and the captions.', countsOf(steps)),
      () => differencesText(isMisheard ? differencesOf(steps) : missing.flat()),
    ),
    fix: 'Show the narration as captions, word for word, in the voice that is under the picture.',
  }
}

function checkTiming(steps: readonly AlignmentStep[], tolerance: CaptionTolerance): Fault | undefined {
  const slack = tolerance.slackSeconds + EPSILON
  const off = steps.flatMap(step => {
    if (step.kind !== 'match') return []
    const { said, shown } = step
    return said.start < shown.start - slack || said.start > shown.end + slack ? [said] : []
  })
  if (off.length <= allowedIn(steps, tolerance)) return undefined
  return {
    ...worded(
      () =>
        tn(
          off.length,
          '{count} word is said while its caption is not on screen.',
          '{count} words are said while their captions are not on screen.',
        ),
      () => wordPlaces(off),
    ),
    fix: 'Line the voice up with the picture, so that each word is on screen when it is said.',
  }
}

function checkCloud(
  voice: readonly HeardWord[],
  captions: readonly ShownCaption[],
  { differentWords }: CaptionTolerance,
): readonly (Fault | false)[] {
  const steps = align(saidWords(voice, cloudWords), shownWords(captions, cloudWords))
  const differences = differencesOf(steps)
  const unseen = voice.filter(word => !isOnScreenWhileSaid(word, captions))
  return [
    differences.length > 0 && {
      ...worded(
        () => t('{differ} of {of} words differ between the voice and the word cloud.', countsOf(steps)),
        () => differencesText(differences),
      ),
      fix: 'Draw every word the voice says in the word cloud, word for word.',
    },
    unseen.length > differentWords && {
      ...worded(
        () =>
          tn(
            unseen.length,
            '{count} spoken word is not on screen while it is said.',
            '{count} spoken words are not on screen while they are said.',
          ),
        () => wordPlaces(unseen),
      ),
      fix: 'Show each word of the word cloud from the moment it is spoken.',
    },
  ]
}

function isOnScreenWhileSaid({ word, start, end }: HeardWord, captions: readonly ShownCaption[]): boolean {
  const words = cloudWords(word)
  const needed = clamp(end - start, SHORTEST_WORD, MIN_ON_SCREEN)
  const isUp = (caption: ShownCaption) =>
    caption.start <= start + ON_SCREEN_EARLY + EPSILON && caption.end >= start + needed - EPSILON
  const showsIt = ({ text }: ShownCaption) => words.every(one => cloudWords(text).includes(one))
  return words.length === 0 || captions.some(caption => isUp(caption) && showsIt(caption))
}

function checkScript(
  script: readonly string[],
  captions: readonly ShownCaption[],
  isCloud: boolean,
): Fault | undefined {
  const written = scriptWords(script, isCloud ? cloudScriptWords : captionWords)
  if (written.length === 0) return undefined
  const steps = align(written, shownWords(captions, isCloud ? cloudWords : captionWords))
  const differences = differencesOf(steps)
  if (differences.length === 0) return undefined
  return {
    ...worded(
      () => t('{differ} of {of} words differ between the script and the captions.', countsOf(steps)),
      () => scriptDifferencesText(differences),
    ),
    fix: "Show the script's narration as captions, word for word, and no word it does not have.",
  }
}

function voiceMissesScript(
  voice: readonly HeardWord[],
  script: readonly string[],
  tolerance: CaptionTolerance,
  excusesMissing: boolean,
): boolean {
  const written = scriptWords(script, cloudScriptWords)
  if (written.length === 0) return false
  const steps = align(saidWords(voice, cloudWords), written)
  const counted = excusesMissing ? steps.filter(({ kind }) => kind !== 'not heard') : steps
  return (
    hasTooManyMisheard(steps, tolerance) ||
    missingRuns(counted).some(run => run.length >= tolerance.missingRun)
  )
}

function hasTooManyMisheard(steps: readonly AlignmentStep[], tolerance: CaptionTolerance): boolean {
  return steps.filter(({ kind }) => kind === 'heard as').length > allowedIn(steps, tolerance)
}

/** At least one word has to be right. */
function allowedIn(
  steps: readonly AlignmentStep[],
  { differentWords, differentShare }: CaptionTolerance,
): number {
  const most = countsOf(steps).of
  return Math.min(Math.max(differentWords, Math.floor(differentShare * most + EPSILON)), most - 1)
}

/** How many words differ, and how many the longer side has. */
function countsOf(steps: readonly AlignmentStep[]) {
  const side = (name: 'said' | 'shown') => steps.filter(step => name in step).length
  return { differ: differencesOf(steps).length, of: Math.max(side('said'), side('shown')) }
}

function differencesOf(steps: readonly AlignmentStep[]): readonly AlignmentStep[] {
  return steps.filter(({ kind }) => kind !== 'match')
}

function ownedBy(
  owner: Finding['owner'],
  ...faults: readonly (Fault | false | undefined)[]
): readonly Finding[] {
  return faults.flatMap(fault => (fault ? [{ owner, ...fault }] : []))
}

function wordPlaces(words: readonly TimedWord[]): string {
  return places(words.map(word => t('"{word}" at {seconds}', placeOf(word))))
}

function saidWords(heard: readonly HeardWord[], split: Split): readonly TimedWord[] {
  return heard.flatMap(({ word, start, end }) => split(word).map(word => ({ word, start, end })))
}

function shownWords(captions: readonly ShownCaption[], split: Split): readonly TimedWord[] {
  return captions.flatMap(({ text, start, end }) => split(text).map(word => ({ word, start, end })))
}

function scriptWords(script: readonly string[], split: Split): readonly TimedWord[] {
  return script.flatMap(text => split(text)).map(word => ({ word, start: 0, end: 0 }))
}

function cloudScriptWords(text: string): readonly string[] {
  return narrationWords(text).flatMap(cloudWords)
}

function captionWords(text: string): readonly string[] {
  return text
    .toLowerCase()
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[‘’]/g, "'")
    .split(/[^\p{L}\p{N}']+/u)
    .map(word => word.replace(/^'+|'+$/g, ''))
    .filter(word => word !== '')
}
