/*
 * Supplies the fixed sentences and small text builders from which prompts about a launch film's
 * page can be put together. The constants say what is left to the eye, what the plan fixes and
 * what the runtime draws; the functions hold no state and only turn their arguments into one
 * string. Some figures in the sentences, such as 2.4 beats and 1.02 to 1.3, are written out by
 * hand and also stand as values in LAUNCH_FILM_SELF_CHECK, so a change to one has to be carried to
 * the other.
 */
import type { LaunchFilmScreens } from '../screens.ts'

/**
 * Caps the file names in the sentence on screens. The cut is silent: of 45 files the first 40 are
 * named, in the order given.
 */
const MOST_SCREENS_SAID = 40

export type ListedScreens = {
  readonly source: LaunchFilmScreens['source']
  readonly files: readonly string[]
}

/** What code cannot measure. */
export const LAUNCH_FILM_LEFT_TO_THE_AI = [
  "Story and truth: each user action follows from the reply before it and uses the product's real buttons; a flow's result is shown where it lives in the product; what the words claim, the screen shows (numbers, times and states agree).",
  "An input's placeholder vanishes on the first letter, and the typed text sits on the placeholder's line at the same left and size (the machine measures that the placeholder is on screen for about 1 s first).",
  "Camera: no edge or dead space in any frame; no move before a press has landed and been seen; reading and result stops are still, with no drift; no message is cut at the frame's edge while it is read.",
  'Every zoom above 2 uses a 6x capture, and the text is sharp in the full-size frames.',
  "Presses: each highlight sits exactly on its element (the whole row or card); the cursor's tap ring is centred on its tip; the cursor never covers new content.",
  'Screens: nothing shows twice; no part of a button slides in with a text line; nothing jiggles; no frame flashes when a picture changes; cards of one kind share their real colours.',
  "Lists and chats: no jump; items rise in softly; the thinking dots fade before the reply arrives and never ride the scroll; the sent message flies in and its top lines up with the neighbouring card's top edge.",
  "Pills come after the result they name; the ending's screens are small, scattered and clear of the words, and the slogan stays.",
  'The frames sheet looks right as a whole.',
] as const

export const LAUNCH_FILM_PLAN_IS_FIXED =
  "The plan's times, its typed words and headings and the film's length belong to the Plan and are fixed. Never ask for, or make, a change to when a scene, a heading or a typed line starts or ends, to how long a stop or a scene is, to what a heading or a typed line says, or to how long the film is: the music, the key taps and the Checks are laid on them."

export const LAUNCH_FILM_RUNTIME_OWNS =
  "Vellora's runtime draws these from the page's film data: the typed headings (each typed on the plan's frames, the caret only after the last letter, held at least 1 s, gone before the next screen); the typed inputs (the caret following the text; an input that the capture typed into is drawn in the product's own box, size, font and colours, measured in the product, which are never to be changed); the screens with the camera (a glide of at most 2.4 beats that lands and holds still; a zoom never past a screen's own pixels and never between 1.02 and 1.3); and the cuts or one-way wipes between screens (no crossfade). None of these may be drawn in the HTML."

/** Describes the film's screens to the AI. */
export function launchFilmScreensSaid({ source, files }: ListedScreens): string {
  // Both wordings open with this phrase, so the cap on names holds for either source.
  const screens = `The film's screens (${files.slice(0, MOST_SCREENS_SAID).join(', ')})`
  // Only 'uploaded' gets the wording for still pictures. Any other source falls through to the
  // captured wording, so a source added to the type would be described as captured until it has a
  // branch here.
  return source === 'uploaded'
    ? `${screens} are the Maker's uploaded screenshots and still pictures: nothing in them can be pressed or typed into and nothing arrives in them; the film shows each one whole or goes in on one part, with the headings, pills and toasts saying what it does; a screen smaller than the frame is shown whole at its own pixels, as a card on the film's background, which is no fault.`
    : `${screens} were captured from the running product, each press with its screen before and after, its box and a 6x close-up, so presses, typing into an input and the screen's next state can be shown.`
}

/** The parts that a prompt has, with an empty line between them. */
export function promptOf(parts: readonly (string | false | undefined)[]): string {
  // Dropping falsy parts lets a caller write `condition && text` in the list. An empty string goes
  // too, so it leaves no doubled gap: 'a', false, '' and 'b' give a and b with one empty line
  // between.
  return parts.filter(Boolean).join('\n\n')
}

/**
 * With no items the head comes back alone, with no line break after it. An item that holds a line
 * break is not indented again.
 */
export function listedUnder(head: string, items: readonly string[]): string {
  return [head, ...items.map(item => `  - ${item}`)].join('\n')
}
