import type { ComputerSettings } from '../../accounts/computer-settings.ts'
import { quoted } from '../../core/agent-quoted.ts'
import { isText } from '../../core/parsed.ts'
import type { HandoffSetting } from '../../footage/clip/handoff.ts'

type Line<Setting extends string, Value> = {
  readonly setting: Setting
  readonly from: Value
  readonly to: Value
}
type SettingLine = {
  [Name in keyof ComputerSettings]: Line<Name, ComputerSettings[Name]>
}[keyof ComputerSettings]
export type ClipsLine = Line<'clips', HandoffSetting | null>
type MakingLine = Line<'making', boolean> & { readonly pageId: string; readonly pageName: string }

/** One setting that a card changes. */
export type ComputerLine = SettingLine | ClipsLine | MakingLine

const LOOK_WORDS = { light: 'light', dark: 'dark', system: 'matching the system' } as const
const LANGUAGE_WORDS = { en: 'English', he: 'Hebrew' } as const

/** What the lines did, in English for the agent. */
export function linesForAgent(lines: readonly ComputerLine[]): string {
  const words = lines.map(lineForAgent)
  return [words.slice(0, -1).join(', '), ...words.slice(-1)].filter(isText).join(' and ')
}

function lineForAgent(line: ComputerLine): string {
  const switched = line.to ? 'switched on' : 'switched off'
  switch (line.setting) {
    case 'look':
      return `changed the look from ${LOOK_WORDS[line.from]} to ${LOOK_WORDS[line.to]}`
    case 'language':
      return `changed the language from ${LANGUAGE_WORDS[line.from]} to ${LANGUAGE_WORDS[line.to]}`
    case 'libraryLayout':
      return `changed the Library's layout from ${line.from} to ${line.to}`
    case 'startWithWindows':
      return `${switched} starting Vellora when the Member logs in to this Computer`
    case 'keepRunningInTray':
      return `${switched} keeping Vellora running when its window is closed`
    case 'making':
      return `${line.to ? 'turned on' : 'turned off'} making the Page ${quoted(line.pageName)}'s Posts on this Computer`
    case 'clips':
      return clipsForAgent(line)
  }
}

function clipsForAgent({ from, to }: ClipsLine): string {
  if (!to) return `stopped taking Clips from the Handoff folder ${quoted(from?.folder ?? '')}`
  const before = from ? ` (it was ${quoted(from.pipelineName)})` : ''
  return `sent the Clips from the Handoff folder ${quoted(to.folder)} to the Pipeline ${quoted(to.pipelineName)} of the Page ${quoted(to.pageName)}${before}`
}
