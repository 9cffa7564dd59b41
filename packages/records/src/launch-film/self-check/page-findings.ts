/*
 * Turns measured facts about a film's page into findings, each with a rule, a problem and a fix in
 * words. The four exported checks are independent and return an empty list when nothing is wrong.
 * Those that concern a moment place it in a scene through `findingAt`; those about the page as a
 * whole give no second. `wrongLength` and `wrongRoot` return bare words or undefined, and
 * `pageFindings` adds their rule.
 */
import { LAUNCH_FILM } from '../launch-film.ts'
import type { FilmScene } from '../sound/sound-plan.ts'
import {
  type FrameLevels,
  LAUNCH_FILM_SELF_CHECK,
  type PageFacts,
  type SelfCheckFinding,
  type UnseenScreen,
} from './self-check.ts'
import { clockText, findingAt, quotedText } from './self-check-text.ts'

/** The brief is held to `STAND_IN_WORDS` in `../brief.ts`, which lists others. */
const STAND_IN =
  /\b(?:lorem|ipsum|dolor sit amet|kumquat|asdf|qwerty|sample text|dummy text|placeholder text|your text here|test test)\b/i
/**
 * Four dots match as well, two do not. Like `STAND_IN` it has no `g` flag, so `test` keeps no
 * position between calls and one pattern can serve every text.
 */
const ELLIPSIS = /…|\.{3}/
/**
 * Errors, missing paths and network addresses are capped apart, so with the two lengths
 * `pageFindings` gives at most 3 + 3 + 3 + 2 = 11.
 */
const MOST_OF_A_KIND = 3
/** A film may open on an empty frame. */
const BLANK_FROM_SECONDS = 0.25

/** The rule for a page's backdrop, as the AI is told it. */
export const LAUNCH_FILM_BACKDROP =
  "Vellora draws the screens right above the page's backdrop and under everything else the page draws. Make the backdrop one full-frame element that is a child of the root itself and mark it data-backdrop (or paint the background on the root); every other full-frame layer (the soft world, the overlays, the ending) has no background of its own while a screen is on."

export function wordsFindings({ texts, cutWithEllipsis }: PageFacts): readonly SelfCheckFinding[] {
  const written = texts.flatMap(text => {
    const quoted = quotedText(text)
    if (STAND_IN.test(text)) {
      return {
        problem: `The page has a stand-in word on screen: ${quoted}. No test words anywhere (rule 11).`,
        fix: `Write a real line in place of ${quoted}; seed real-looking content.`,
      }
    }
    if (!ELLIPSIS.test(text)) return []
    return {
      problem: `The page has an ellipsis in ${quoted}. No ellipsis anywhere (rule 11).`,
      fix: `Write ${quoted} out in full, with no "..." and no "…".`,
    }
  })
  const shortened = cutWithEllipsis.map(quotedText).map(quoted => ({
    problem: `The browser shortens ${quoted} with an ellipsis because it does not fit its box (rule 11).`,
    fix: `Make the box of ${quoted} wide enough, or the line shorter, so that it shows in full.`,
  }))
  return [...written, ...shortened].map(words => ({ rule: 'words', ...words }))
}

export function pageFindings(facts: PageFacts, planSeconds?: number): readonly SelfCheckFinding[] {
  const ofPage = (problem: string, fix: string): SelfCheckFinding => ({ rule: 'page', problem, fix })
  const errors = facts.errors
    .slice(0, MOST_OF_A_KIND)
    .map(line =>
      ofPage(
        `The page threw an error: ${line}`,
        'Fix the error so that the page loads and the timeline can be seeked to any frame.',
      ),
    )
  // With no timeline there is no length to compare, so only the errors go along with this finding:
  // one of them may be why nothing was registered.
  if (!facts.timeline) {
    return [
      ...errors,
      ofPage(
        "The page never registered its timeline as window.__timelines['main'], so there is no film to draw.",
        "Build one paused GSAP timeline and register it as window.__timelines['main'] (build.md).",
      ),
    ]
  }
  return [
    ...errors,
    ...facts.missing
      .slice(0, MOST_OF_A_KIND)
      .map(path =>
        ofPage(
          `The page asks for ${path}, which is not in the film's project: nothing would show there.`,
          `Use only the screens of the list, at exactly the paths it gives; ${path} is not one.`,
        ),
      ),
    ...facts.network
      .slice(0, MOST_OF_A_KIND)
      .map(address =>
        ofPage(
          `The page loads ${address} from the internet. Only the GSAP script may come from there: no picture, font or track.`,
          `Remove ${address}: use the product's screens and the system fonts.`,
        ),
      ),
    ...[wrongLength(facts.timelineSeconds, planSeconds), wrongRoot(facts)].flatMap(words =>
      words ? [{ rule: 'duration', ...words } as const] : [],
    ),
  ]
}

export function blankFindings(
  levels: readonly FrameLevels[],
  shots: readonly FilmScene[],
): readonly SelfCheckFinding[] {
  const { range, black, blackPeak } = LAUNCH_FILM_SELF_CHECK.blank
  return levels.flatMap(({ seconds, min, max, average }) => {
    // Both must hold: a dark frame with one bright spot has a low average, but its `max` reaches
    // `blackPeak`, so it is not called black.
    const isBlack = average < black && max < blackPeak
    // Levels from 118 to 120 spread by 2, which counts as empty if `range` is 2 or more. The frame
    // at exactly 0.25 s is judged; only earlier ones are let off.
    if (seconds < BLANK_FROM_SECONDS || !(isBlack || max - min <= range)) return []
    const time = clockText(seconds)
    return {
      rule: 'blank',
      ...findingAt(shots, seconds),
      problem: `The frame at ${time} is ${isBlack ? 'black' : 'empty (one flat colour)'}: nothing is drawn in it.`,
      fix: `Show something at ${time}: the page's background and its next scene should already be there.`,
    }
  })
}

export function screenFindings(
  unseen: readonly UnseenScreen[],
  shots: readonly FilmScene[],
): readonly SelfCheckFinding[] {
  // The finding is placed at the second that was looked at, while its words give the whole span,
  // since the cover must be gone for all of it.
  return unseen.map(({ shot, screen, seconds, from, to }) => {
    const span = `from ${clockText(from)} to ${clockText(to)}`
    return {
      rule: 'screen',
      ...findingAt(shots, seconds),
      problem: `The screen ${screen} (the film data's shot "${shot}") is on ${span} and is never seen: the frames are the same with the screen and without it (looked at ${clockText(seconds)} and before and after it), so a layer of the page covers the whole of it and the film shows an empty stage.`,
      fix: `Take what covers the frame ${span} out of the screen's way. ${LAUNCH_FILM_BACKDROP}`,
    }
  })
}

function wrongLength(seconds: number, planSeconds: number | undefined) {
  const { minSeconds, maxSeconds } = LAUNCH_FILM
  const length = clockText(seconds)
  // Both limits are themselves allowed. This comes before the comparison with the plan, so a
  // timeline outside them gets one finding, whose fix names the plan's length when there is one.
  if (seconds < minSeconds || seconds > maxSeconds) {
    const what =
      planSeconds === undefined
        ? `between ${minSeconds} and ${maxSeconds} s`
        : `${clockText(planSeconds)}, the length the plan lays`
    return {
      problem: `The page's timeline is ${length} long; a launch film is ${minSeconds} to ${maxSeconds} s.`,
      fix: `Make the timeline ${what} long.`,
    }
  }
  if (
    planSeconds === undefined ||
    Math.abs(seconds - planSeconds) <= LAUNCH_FILM_SELF_CHECK.durationSlackSeconds
  )
    return undefined
  return {
    problem: `The page's timeline is ${length} long and the plan lays a film of ${clockText(planSeconds)}: the picture and the music would not end together.`,
    fix: `Make the timeline ${clockText(planSeconds)} long, as the plan says (the opening quiet plus the bars at the plan's tempo).`,
  }
}

function wrongRoot({ rootSeconds, timelineSeconds }: PageFacts) {
  // A root of 0 s is a length and is told as such; only a value that is not a number reads as
  // having no data-duration.
  const hasLength = typeof rootSeconds === 'number'
  // One frame of difference is let through: at 30 fps, 40.00 against 40.03 passes and 40.04 does
  // not.
  if (hasLength && Math.abs(rootSeconds - timelineSeconds) <= 1 / LAUNCH_FILM.fps) return undefined
  return {
    problem: `The page's root says it lasts ${hasLength ? clockText(rootSeconds) : 'nothing (it has no data-duration)'} and its timeline lasts ${clockText(timelineSeconds)}. The renderer refuses a page whose root's data-duration is not its timeline's length.`,
    fix: `Set the root's data-duration to ${timelineSeconds.toFixed(2)}, the timeline's length (TOTAL / FPS).`,
  }
}
