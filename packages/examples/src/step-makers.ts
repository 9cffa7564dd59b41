/*
 * Swaps a step of a Recipe for one that does the same work with another tool, and keeps the other
 * steps pointing at the right files. A maker from MAKERS builds the new step from the old one and
 * keeps its id, by which replaceStep finds the place to put it. The other steps then go through
 * withPath, which renames the old output path in their reads and settings. movedStep uses the same
 * renaming for a single step that goes from one Recipe to another. The steps passed in are not
 * changed; a step that needs new paths is copied.
 */
import type { AddonStep } from '@vellora/records/addons/addon-entry.ts'
import { isRecord } from '@vellora/records/core/parsed.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import {
  LIBRARY_MUSIC_ACTION,
  LIBRARY_PICTURES_ACTION,
  LIBRARY_SCENES_ACTION,
} from '@vellora/records/steps/library-steps.ts'
import {
  CHATTERBOX_ADDON,
  CHATTERBOX_AUTO_LANGUAGE,
  CHATTERBOX_VOICE_ACTION,
} from '@vellora/records/steps/tools/chatterbox-voice-step.ts'
import { KOKORO_VOICE_ACTION } from '@vellora/records/steps/tools/kokoro-voice-step.ts'

/** Makes the step that does another step's work with another tool. */
export type StepMaker = (step: Step) => Step

const KOKORO_EXAMPLE_VOICE = 'af_heart'

/** The step makers, by what a step makes and the tool or Stand-in that makes it. */
export const MAKERS: ReadonlyMap<string, StepMaker> = new Map<`${AddonStep}:${string}`, StepMaker>([
  [
    'voice:kokoro',
    step =>
      builtIn(step, {
        does: 'Reads the narration aloud on this Computer, free',
        settings: { action: KOKORO_VOICE_ACTION, voice: KOKORO_EXAMPLE_VOICE, speed: 1 },
        writes: withExtension(step.writes, '.wav'),
      }),
  ],
  [
    'voice:chatterbox',
    step =>
      builtIn(step, {
        does: 'Reads the narration aloud on this Computer with Chatterbox, free, in Hebrew or English',
        settings: {
          action: CHATTERBOX_VOICE_ACTION,
          addon: CHATTERBOX_ADDON,
          language: CHATTERBOX_AUTO_LANGUAGE,
        },
        writes: withExtension(step.writes, '.wav'),
      }),
  ],
  [
    'pictures:stand-in:library-pictures',
    step =>
      builtIn(step, {
        does: "Makes one picture for each shot from the Library's pictures, free",
        settings: { action: LIBRARY_PICTURES_ACTION },
      }),
  ],
  [
    'video_clips:stand-in:library-pictures-moving',
    step =>
      builtIn(step, {
        does: "Makes a scene for each shot from the Library's pictures with a slow pan and zoom, free",
        settings: { action: LIBRARY_SCENES_ACTION },
      }),
  ],
  [
    'music_and_sound:stand-in:library-music',
    step =>
      builtIn(step, {
        does: "Makes the bed under the voice from a track of the Library's Music Folder, free",
        settings: { action: LIBRARY_MUSIC_ACTION },
      }),
  ],
])

/** Puts a step in the place of the one with its id. The other steps then use what it writes. */
export function replaceStep(steps: readonly Step[], replacement: Step): readonly Step[] {
  // The old step is needed for its output path as well as its place. When no step has the id, the
  // list comes back as it was and the replacement is not added.
  const old = steps.find(({ id }) => id === replacement.id)
  if (!old) return steps
  return steps.map(step =>
    step.id === replacement.id ? replacement : withPath(step, old.writes, replacement.writes),
  )
}

/** Lets a step of one Recipe use what the other steps write in another. */
export function movedStep(step: Step, from: readonly Step[], to: readonly Step[]): Step {
  // Steps are paired by id, and each pair renames one path in what the pair before it left. A step
  // with no partner in the other Recipe changes nothing, and the moved step's own output is passed
  // over.
  return from.reduce((moved, { id, writes }) => {
    const other = to.find(known => known.id === id)
    return other && id !== step.id ? withPath(moved, writes, other.writes) : moved
  }, step)
}

function builtIn(
  { id, name, reads, writes }: Step,
  made: Pick<Step, 'does' | 'settings'> & { readonly writes?: string },
): Step {
  // The made fields are spread last, so a maker that gives writes overrides the old path, and one
  // that gives none keeps it. Fields not listed here, such as the prompt of an AI step, are
  // dropped.
  return { id, name, kind: 'built_in', reads, writes, ...made }
}

function withPath(step: Step, from: string, to: string): Step {
  // Makers that keep the old output path end here, and the other steps stay the same objects.
  if (from === to) return step
  const reads = step.reads.map(path => (path === from ? to : path))
  return { ...step, reads, settings: renamedFields(step.settings, from, to) }
}

/** Changes a path wherever it is a whole value. */
function renamed(value: unknown, from: string, to: string): unknown {
  if (value === from) return to
  // Lists and records are walked to any depth, so a path nested as in inputs.voice is found too.
  if (Array.isArray(value)) return value.map(entry => renamed(entry, from, to))
  return isRecord(value) ? renamedFields(value, from, to) : value
}

function renamedFields(fields: Step['settings'], from: string, to: string): Step['settings'] {
  // Only values are renamed; a field whose name equals the path keeps its name.
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, renamed(value, from, to)]))
}

function withExtension(path: string, extension: string): string {
  // Only the last extension is replaced: voice/voice.mp3 becomes voice/voice.wav. A path without
  // one is returned unchanged.
  return path.replace(/\.[A-Za-z0-9]+$/, extension)
}
