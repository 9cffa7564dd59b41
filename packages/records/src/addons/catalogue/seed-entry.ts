import type { AddonDownload, AddonFile } from '../addon-download.ts'
import type { AddonEntry, AddonStep, StepScore } from '../addon-entry.ts'
import type { AddonLogo } from '../addon-logo.ts'
import { NOT_PINNED, requirements } from './addon-pins.ts'
import type { Wheel } from './addon-wheels.ts'

type Given = 'id' | 'name' | 'oneLine' | 'about' | 'makes' | 'kind' | 'logo' | 'steps' | 'version' | 'links'

const DAY_ONE = '2026-11-02T00:00:00.000Z'
const WHITE = '#ffffff'

const OWNERS_MARK = "The mark is its owner's. Its terms are to be read before the picture comes with Vellora."
const NO_MARK = "The letters are Vellora's own and stand in for the project's mark."

/** An entry; what it does not say is as for most Add-ons. */
export function entry(given: Pick<AddonEntry, Given> & Partial<AddonEntry>): AddonEntry {
  return {
    account: null,
    scoresBy: 'default',
    cost: { kind: 'free' },
    graphicsCard: { need: 'none' },
    download: null,
    hebrew: true,
    status: { state: 'listed' },
    listedAt: DAY_ONE,
    credit: null,
    parts: [],
    ...given,
  }
}

export function score(step: AddonStep, quality: number, fit: number, speed: number): StepScore {
  return { step, quality, fit, speed }
}

/** A score for making better what exists already. */
export function improvingScore(step: AddonStep, quality: number, fit: number, speed: number): StepScore {
  return { ...score(step, quality, fit, speed), improves: true }
}

/** A picture that fills its tile. */
export function fullTileLogo(file: string, background: string): AddonLogo {
  return { kind: 'file', file, fit: 'fill', background, terms: OWNERS_MARK }
}

/** A picture inside a white tile. */
export function paddedLogo(file: string): AddonLogo {
  return { kind: 'file', file, fit: 'contain', background: WHITE, terms: OWNERS_MARK }
}

export function letterLogo(text: string, colour: string): AddonLogo {
  return { kind: 'letters', letters: text, colour, terms: NO_MARK }
}

/** A download that comes when a step first needs it. */
export function onFirstUse(
  mb: number,
  base: AddonDownload['base'],
  files: Readonly<Record<string, number>>,
): AddonDownload {
  return {
    when: 'first_use',
    mb,
    python: false,
    base,
    files: Object.entries(files).map(([name, size]) => ({ name, mb: size, ...NOT_PINNED })),
  }
}

/** A download with Python packages. Those that cannot be checked yet keep all of it from being installed. */
export function withPackages(
  mb: number,
  files: readonly AddonFile[],
  wheels: readonly Wheel[],
): AddonDownload {
  const text = requirements(wheels)
  const download = { when: 'install', mb, python: true, base: null } as const
  return text === undefined
    ? { ...download, files: [...files, { name: 'Python packages', mb: null, ...NOT_PINNED }] }
    : { ...download, files, pip: { requirements: text } }
}

/** Models that the shared ComfyUI runs. */
export function forComfyUi(mb: number, files: readonly AddonFile[]): AddonDownload {
  return { when: 'install', mb, python: false, base: 'comfyui', files }
}
