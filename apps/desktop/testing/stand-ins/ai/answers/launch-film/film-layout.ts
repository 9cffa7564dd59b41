/*
 * Turns a brief, captured screens and a track's tempo into the timetable of a launch film: which
 * scene starts at which bar, what is typed when, and where the camera looks. Times are counted in
 * beats, and `second` turns them into seconds. The inner helpers share running state: `scene`
 * takes the next free bars, and `type` and `shot` append to the lists that are returned, so the
 * calls must stay in the film's order.
 */
import { roundTo2 } from '@vellora/records/core/rounding.ts'
import type { LaunchFilmBrief } from '@vellora/records/launch-film/brief.ts'
import type { View } from '@vellora/records/launch-film/film-camera.ts'
import type { FilmShot, LinePlacing } from '@vellora/records/launch-film/film-data.ts'
import type { CaptureBox, CapturedPress, LaunchFilmScreens } from '@vellora/records/launch-film/screens.ts'
import type { LaunchFilmTrack } from '@vellora/records/launch-film/sound/heard-track.ts'
import type { TypedLine } from '@vellora/records/launch-film/sound/sound-plan.ts'

export type FilmMaterial = {
  readonly brief: LaunchFilmBrief
  readonly screens: LaunchFilmScreens
  readonly track: Pick<LaunchFilmTrack, 'bpm' | 'bars'>
}

export type FilmLayout = ReturnType<typeof layFilm>

/** A press as the page draws it; `at` is in seconds. */
type Click = Pick<CapturedPress, 'kind' | 'box'> & {
  readonly shot: string
  readonly at: number
  readonly lit: CaptureBox
}

const OPEN = 0.25
const FRAMES_PER_LETTER = 2
const WHOLE: View = [960, 540, 1]
const CLOSE_ZOOM = 1.5
const BARS = { problem: 2, meet: 2, slogan: 2, lockup: 3 }

/** How many beats each moment takes. */
const BEATS = { heading: 6, arrive: 1, glide: 2, aim: 1, placeholder: 3, seen: 1, swapWord: 4, result: 6 }

/** Lays a whole film on the track's beats. The plan and the page are both written from it. */
export function layFilm({ brief, screens, track }: FilmMaterial) {
  const beatSeconds = 60 / track.bpm
  const second = (beat: number) => roundTo2(OPEN + beat * beatSeconds)
  // Two frames a letter at 30 frames a second, rounded up to whole beats so that the next cut
  // still falls on one: 40 letters at 120 bpm take 2.67 seconds, so 6 beats.
  const typingBeats = (text = '') => Math.ceil((text.length * FRAMES_PER_LETTER) / 30 / beatSeconds)
  const scenes: { id: string; bar: number }[] = []
  const typed: TypedLine[] = []
  const lines: LinePlacing[] = []
  const shots: FilmShot[] = []
  let bars = 0

  /** Returns the scene's first beat, and the one after its last. */
  function scene(id: string, length: number) {
    scenes.push({ id, bar: bars + 1 })
    bars += length
    // Four beats to a bar: a two-bar scene after four taken bars gives [16, 24], and its end is
    // the next scene's first beat.
    return [4 * (bars - length), 4 * bars] as const
  }

  function type(text: string, beat: number, placing: Partial<LinePlacing>) {
    const { kind = 'heading', place } = placing
    const marks = { ...(place && { swap: true as const }), ...(kind === 'input' && { input: true as const }) }
    typed.push({ text, start: second(beat), framesPerLetter: FRAMES_PER_LETTER, ...marks })
    // The same call fills the sound's list and the page's, which keeps the two in step.
    lines.push({ text, kind, ...placing })
  }

  /** A heading that has just left when the beat `until` comes. */
  const leaving = (until: number) => ({ out: roundTo2(second(until) - 0.4) })

  /** A screen on which the camera glides from one view to the next, and has landed by the beat `landed`. */
  function shot(
    id: string,
    screen: string,
    [from, landed, to]: readonly [number, number, number],
    views: readonly [View, View],
  ) {
    const stops = [
      { at: second(from), c: views[0] },
      { at: second(landed), c: views[1], mv: BEATS.glide },
    ]
    shots.push({ id, screen, from: second(from), to: second(to), enter: 'cut', stops })
  }

  // A plain click takes 1 + 2 + 1 + 1 = 5 beats. Typing adds 3 for the placeholder and then the
  // time of its text.
  function pressBeats({ kind, text }: CapturedPress): number {
    const typing = kind === 'type' ? BEATS.placeholder + typingBeats(text) : 0
    return BEATS.arrive + BEATS.glide + BEATS.aim + typing + BEATS.seen
  }

  function feature(heading: string, place: number, leastBars: number) {
    const id = `feature-${place + 1}`
    const presses = screens.features?.[place]?.presses ?? []
    const ownBeats = BEATS.heading + BEATS.glide + BEATS.seen + BEATS.result
    const needed = presses.reduce((sum, press) => sum + pressBeats(press), ownBeats)
    const [first, end] = scene(id, Math.max(leastBars, Math.ceil(needed / 4)))
    type(heading, first, leaving(first + BEATS.heading))

    const clicks: Click[] = []
    let from = first + BEATS.heading
    // Bars round up, so beats can be left over. They all go before the first press, which leaves
    // each later step its exact length.
    let beat = from + (end - first - needed)
    let view = WHOLE
    for (const press of presses) {
      const { kind, box, hugBox, text } = press
      const landed = beat + BEATS.arrive + BEATS.glide
      const next = hugBox ? WHOLE : viewOf(box, view)
      beat += pressBeats(press)
      shot(press.id, press.before, [from, landed, beat], [view, next])
      // `beat` is already the end of this shot, so a click falls 0.6 of a beat before the cut. A
      // typing press comes two beats before its first letter instead.
      const at = kind === 'type' ? landed + BEATS.aim : beat - 0.6
      clicks.push({ shot: press.id, kind, at: second(at), box, lit: hugBox ?? box })
      if (text) type(text, landed + BEATS.placeholder, { kind: 'input', shot: press.id })
      from = beat
      // The next shot opens on the view where this one ended, so the camera does not jump at the
      // cut.
      view = next
    }
    // The presses leave nine beats: three until the camera has landed on the whole screen, and six
    // to look at the result.
    const lands = end - BEATS.result
    const result = presses.at(-1)?.after ?? screens.pictures[place % screens.pictures.length]?.file ?? ''
    shot(id, result, [from, lands, end], [view, WHOLE])
    return { id, lands: second(lands), end: second(end), clicks }
  }

  // From the first frame on, which would be empty otherwise.
  type(brief.problem, -OPEN / beatSeconds, leaving(scene('problem', BARS.problem)[1]))
  const meet = scene('meet', BARS.meet).map(second)

  const { line, words } = brief.swapping
  // One bar for each word and one more: three words take 16 beats and come in at beats 3, 7 and 11
  // of the scene.
  const [swapFrom, swapEnd] = scene('swap', words.length + 1)
  type(line, swapFrom, { block: 'swap', ...leaving(swapEnd) })
  for (const [place, word] of words.entries()) {
    type(word, swapFrom + 3 + place * BEATS.swapWord, { block: 'swap', place: 'swap' })
  }

  // The slogan and the lockup come later, but their bars are set aside now. With 17 bars left for
  // 3 features, each gets at least 6, and one whose presses need more takes more.
  const barsLeft = track.bars.min - bars - BARS.slogan - BARS.lockup
  const leastBars = Math.ceil(barsLeft / brief.features.length)
  const features = brief.features.map(({ heading }, place) => feature(heading, place, leastBars))

  const [sloganFrom, sloganEnd] = scene('slogan', BARS.slogan)
  type(brief.slogan, sloganFrom, leaving(sloganEnd))
  const [lockup, end] = scene('lockup', BARS.lockup)

  const story = { meet, features, lockup: second(lockup), seconds: second(end) }
  return { bars, sound: { open: OPEN, fadeBars: 2, scenes, typed }, story, shots, lines }
}

/** The camera stays where it is for a control that it shows well. */
function viewOf({ x, y, width, height }: CaptureBox, current: View): View {
  const [across, down] = [Math.round(x + width / 2), Math.round(y + height / 2)]
  // A view is kept only when it is already zoomed in and the control's middle is near its centre.
  // From the whole screen the camera moves in each time.
  const isShown = current[2] > 1 && Math.abs(across - current[0]) < 300 && Math.abs(down - current[1]) < 240
  return isShown ? current : [across, down, CLOSE_ZOOM]
}
