import { plainWords } from '@vellora/records/core/text-words.ts'
import type { Preset, PresetPack } from './preset-packs.ts'

/** Returns the place of a pack's folder on this Computer, or of a file in it. */
export type PresetPlace = (pack: PresetPack, path?: string) => string

const PAGE_LEAD = `Motion presets and film styles

Vellora keeps notes on animating a HyperFrames page, and looks to make one in, as text files on this computer. They are not part of this prompt. Open only the ones that this page needs, with your Read tool, and leave the rest unread. Use a motion preset only where the page needs that kind of motion.`

const LAUNCH_FILM_LEAD = `Launch film skills

Vellora keeps the rules for making a launch film, and the notes to make it with, as text files on this computer. They are not part of this prompt. With your Read tool, read the launch-film skill first, all of SKILL.md, then open only the other files that this film needs, and leave the rest unread. Where the launch-film skill and dudarod differ, the launch-film skill wins, and the Page's Brand folder wins over both.`

/** The preset that a text names first. A name counts as whole words, whatever stands between them. */
export function presetNamedIn<Named extends Pick<Preset, 'name'>>(
  text: string,
  presets: readonly Named[],
): Named | undefined {
  const words = spacedWords(text)
  return presets
    .map(preset => ({ preset, at: words.indexOf(spacedWords(preset.name)) }))
    .filter(({ at }) => at >= 0)
    .toSorted((one, other) => one.at - other.at)[0]?.preset
}

/** Tells the AI where its notes lie and which of them to open. `named` is the film style that the brief names. */
export function presetsGuide(
  packs: readonly PresetPack[],
  placeOf: PresetPlace,
  named: Preset | undefined,
  { launchFilm = false }: { readonly launchFilm?: boolean } = {},
): string {
  const sections = packs.map(pack =>
    [
      pack.name,
      `Folder: ${placeOf(pack)}`,
      `Index: ${placeOf(pack, pack.index)}`,
      ...(pack.note === undefined ? [] : [pack.note]),
      ...(pack.chooseOne ? chosenLines(pack, placeOf, named) : presetLines(pack, placeOf)),
    ].join('\n'),
  )
  return [launchFilm ? LAUNCH_FILM_LEAD : PAGE_LEAD, ...sections].join('\n\n')
}

function chosenLines(pack: PresetPack, placeOf: PresetPlace, named: Preset | undefined): readonly string[] {
  if (!named || !pack.presets.includes(named)) return []
  return [
    `The brief names the film style "${named.name}". Use that one, read only its file, and do not pick another:`,
    ...named.read.map(({ path }) => `  ${placeOf(pack, path)}`),
  ]
}

function presetLines(pack: PresetPack, placeOf: PresetPlace): readonly string[] {
  return pack.presets.flatMap(({ name, about, read }) => [
    `- ${name}: ${about}`,
    ...read.map(file => `  ${placeOf(pack, file.path)} (${file.for})`),
  ])
}

/** With a space at both ends too, so that a name is never found inside a longer word. */
function spacedWords(text: string): string {
  return ` ${plainWords(text).join(' ')} `
}
