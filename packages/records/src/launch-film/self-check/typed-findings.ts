/*
 * Compares a typed line, as probed on the page, with the frames the plan gives it, and words each
 * difference as a finding. typedWindow says which frames to probe, and typedFindings runs the
 * checks: letter timing for every line found, then caret and hold for a heading, or the
 * placeholder for an input. The checks work in frames, and seconds and shot are added only at the
 * end. A probe's lists count from `probe.from`, while the camera's views count from the film's
 * first frame, so the two indexes must not be mixed.
 */
import { lineFrames } from '../film-lines.ts'
import { typedLetterFrames, wholeFrames } from '../sound/key-taps.ts'
import type { FilmScene, TypedLine } from '../sound/sound-plan.ts'
import { boxMoved } from './camera-findings.ts'
import {
  type CameraViews,
  LAUNCH_FILM_SELF_CHECK,
  type SelfCheckFinding,
  type TypedLineProbe,
} from './self-check.ts'
import { clockText, findingAt, quotedText } from './self-check-text.ts'

const { headingHoldSeconds, letterSlackFrames, readableOpacity, placeholderSeconds } = LAUNCH_FILM_SELF_CHECK
/**
 * The frames before let a letter that comes too soon be seen as early; those after leave room for
 * a last letter that comes a little late to show its whole hold.
 */
const PROBED_FRAMES = { before: 3, after: 6 }
/**
 * A picture whose box has moved no more than this still counts as standing still.
 */
const STILL_PIXELS = 0.5

/**
 * A finding as the checks make it, placed by frame; typedFindings swaps the frame for the time and
 * the shot.
 */
type Found = Omit<SelfCheckFinding, 'seconds' | 'shot'> & { readonly frame: number }

/** A line's first and last letter, and the frames around them that are probed. */
export function typedWindow(line: TypedLine, fps: number) {
  // With letters from frame 30 to 44 at 30 fps, the window runs from 27 to 44 + 27 + 6 = 77. It is
  // cut at 0 for a line that opens the film.
  const { first, last } = lineFrames(line, fps)
  return {
    first,
    last,
    from: Math.max(0, first - PROBED_FRAMES.before),
    to: last + wholeFrames(headingHoldSeconds * fps) + PROBED_FRAMES.after,
  }
}

/** The middle of the time that a line holds after its last letter. */
export function restFrame(line: TypedLine, fps: number): number {
  // At 30 fps half of the 0.9 s hold is 13.5 frames, rounded to 14, so a line whose last letter is
  // on frame 44 rests on 58.
  return lineFrames(line, fps).last + Math.round((headingHoldSeconds * fps) / 2)
}

export function typedFindings(
  line: TypedLine,
  probe: TypedLineProbe,
  fps: number,
  shots: readonly FilmScene[],
  camera?: CameraViews,
): readonly SelfCheckFinding[] {
  // A line that was not found gets this one finding alone, since the other checks would have no
  // letters to measure.
  const found = probe.found
    ? [
        mistyped(line, probe, fps),
        ...(probe.heading
          ? [earlyCaret(line, probe, fps), shortHold(line, probe, fps)]
          : [unseenPlaceholder(line, fps, camera)]),
      ]
    : [neverShown(line, fps)]
  return found
    .filter(each => each !== undefined)
    .map(({ frame, ...finding }) => ({ ...finding, ...findingAt(shots, frame / fps) }))
}

/**
 * Placed on the frame where the plan has the first letter, as there is no measured frame to give.
 */
function neverShown(line: TypedLine, fps: number): Found {
  const { first } = lineFrames(line, fps)
  const quoted = quotedText(line.text)
  return {
    rule: 'typing',
    frame: first,
    problem: `The typed line ${quoted} of the plan (from ${clockText(first / fps)}) is never on the screen as one piece of text, so its letters cannot be measured and the key taps have nothing to land on.`,
    fix: `Type ${quoted} as real text in one element, a letter at a time, on the frames the plan gives (letter i on frame ceil(start * 30) + ceil(i * framesPerLetter)).`,
  }
}

/**
 * Finds, for each letter, the first frame that shows that many letters, and compares it with the
 * frame it is due on. White space is not counted, so `probe.letters` has to leave it out too. In
 * "Hi there" from frame 30 at 2 frames a letter, the "t" is the third letter and due on 36; seen
 * first on 38 it drifts by 2, over the slack of 1.
 */
function mistyped(line: TypedLine, probe: TypedLineProbe, fps: number): Found | undefined {
  const { text, start, framesPerLetter } = line
  const { first } = lineFrames(line, fps)
  const quoted = quotedText(text)
  const letters = typedLetterFrames(text, first, framesPerLetter).map((due, index) => {
    const shown = frameWithLetters(probe, index + 1)
    return { ...due, shown, drift: shown - due.frame }
  })
  // The finite check lets two cases pass on to the drift test: a text without letters, which gives
  // NaN, and letters that never show, which give infinity. A single letter is left out because its
  // first and last frame are the same anyway.
  const [firstShown = Number.NaN, lastShown] = [letters[0]?.shown, letters.at(-1)?.shown]
  if (letters.length > 1 && Number.isFinite(firstShown) && firstShown === lastShown) {
    return {
      rule: 'typing',
      frame: first,
      problem: `The line ${quoted} is not typed: all of its ${letters.length} letters come on screen on the same frame (${clockText(firstShown / fps)}). Headings, and what a user types into an input, are typed a letter at a time (rule 8).`,
      fix: `Type ${quoted} one letter at a time, ${framesPerLetter} frames a letter, from ${clockText(first / fps)}.`,
    }
  }
  // A letter that never comes has an infinite drift, so it is counted here as well.
  const wrong = letters.filter(({ drift }) => Math.abs(drift) > letterSlackFrames)
  if (wrong.length === 0) return undefined
  // Names the letter that is furthest off. Equal drifts keep the earlier letter, and one that
  // never comes outweighs any that is merely late.
  const { letter, frame, drift } = wrong.reduce((worst, next) =>
    Math.abs(next.drift) > Math.abs(worst.drift) ? next : worst,
  )
  const how = Number.isFinite(drift)
    ? `comes ${Math.abs(drift)} frames ${drift > 0 ? 'late' : 'early'}`
    : 'never comes'
  return {
    rule: 'typing',
    frame: first,
    problem: `The line ${quoted} is not typed on the plan's frames: ${wrong.length} of its ${letters.length} letters are more than 1 frame off (the letter "${letter}", due on frame ${frame} at ${clockText(frame / fps)}, ${how}). The key taps are laid on the plan's frames, so the sound drifts off the letters.`,
    fix: `Put letter i of ${quoted} on frame ceil(start * 30) + ceil(i * framesPerLetter), with start ${start} and ${framesPerLetter} frames a letter; nothing else may type in the film.`,
  }
}

function earlyCaret(line: TypedLine, { from, caret }: TypedLineProbe, fps: number): Found | undefined {
  const { first, last } = lineFrames(line, fps)
  // Judged on the plan's frames: the caret may show from the frame of the last letter on, and
  // frames before the first letter are not looked at. Only the first offending frame is reported.
  const place = caret.findIndex((isNear, index) => isNear && from + index >= first && from + index < last)
  if (place < 0) return undefined
  const quoted = quotedText(line.text)
  return {
    rule: 'caret',
    frame: from + place,
    problem: `The caret is on screen at ${clockText((from + place) / fps)} while the heading ${quoted} is still being typed. It may show only after the last letter (rule 8).`,
    fix: `Hide the caret until the last letter of ${quoted} (frame ${last}) is on screen.`,
  }
}

function shortHold(
  { text, framesPerLetter }: TypedLine,
  probe: TypedLineProbe,
  fps: number,
): Found | undefined {
  const count = typedLetterFrames(text, 0, framesPerLetter).length
  const frame = frameWithLetters(probe, count)
  // A line that is never complete is already reported by mistyped, so it gets no second finding.
  if (!Number.isFinite(frame)) return undefined
  // Past the end of the probe both values fall back to 0, which is not readable, so the count
  // below stops there.
  const isReadable = (index: number) =>
    (probe.letters[index] ?? 0) >= count && (probe.opacity[index] ?? 0) >= readableOpacity
  let readableFrames = 0
  // Counts from the frame after the last letter was really seen, not from when it was due, and
  // stops at the first unreadable frame. At 30 fps 27 such frames are needed; 26 give a finding.
  while (isReadable(frame - probe.from + readableFrames + 1)) readableFrames++
  if (readableFrames >= wholeFrames(headingHoldSeconds * fps)) return undefined
  const quoted = quotedText(text)
  return {
    rule: 'hold',
    frame,
    problem: `The heading ${quoted} is readable for only ${clockText(readableFrames / fps)} after its last letter (${clockText(frame / fps)}). A heading holds about 1 s after it is typed (rule 8, at least 0.9 s).`,
    fix: `Keep ${quoted} fully on screen for about 1 s after its last letter before it leaves.`,
  }
}

function unseenPlaceholder(line: TypedLine, fps: number, camera: CameraViews = []): Found | undefined {
  const { first } = lineFrames(line, fps)
  const view = camera[first]
  // Nothing is judged when the camera was not traced or no picture fills the frame at the first
  // letter.
  if (!view) return undefined
  const least = wholeFrames(placeholderSeconds * fps)
  // Each earlier frame is compared with the view at the first letter, not with its neighbour, so a
  // slow drift adds up and ends the stillness.
  const isSame = (other: CameraViews[number] | undefined) =>
    other?.picture === view.picture && boxMoved(other.box, view.box) <= STILL_PIXELS
  let stillFrames = 0
  // Walks back from the frame before the first letter and stops once enough is seen. Before the
  // film's start there is no view, so a line that starts on frame 10 can have 10 still frames at
  // most.
  while (stillFrames < least && isSame(camera[first - stillFrames - 1])) stillFrames++
  if (stillFrames >= least) return undefined
  const time = clockText(first / fps)
  return {
    rule: 'placeholder',
    frame: first,
    problem: `The input line ${quotedText(line.text)} types its first letter at ${time}, only ${clockText(stillFrames / fps)} after its screen is on and the camera is still on it, so the input's empty placeholder is not seen before the first letter. An input shows its placeholder for about 1 s first (rule 8).`,
    fix: `Keep the line's start as the plan gives it (the key taps are laid on it), and bring the screen with the input in, with the camera landed and still on it, by ${clockText(Math.max(0, first / fps - 1))}: from then until ${time} the input shows only its placeholder and no letter.`,
  }
}

/** The first frame with so many letters on the screen; infinity when there is none. */
function frameWithLetters({ from, letters }: TypedLineProbe, count: number): number {
  // At least `count`, not exactly, because several letters may arrive on one frame and skip a
  // number.
  const place = letters.findIndex(shown => shown >= count)
  return place < 0 ? Number.POSITIVE_INFINITY : from + place
}
