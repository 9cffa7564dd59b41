/*
 * Words a line about a computer setting: its label, and its value on the from or to side. The
 * setting name selects the phrase, and the phrases are translated when a label or value is asked
 * for.
 */
import { LANGUAGE_NAMES } from '@vellora/records/accounts/computer-settings.ts'
import type { ComputerLine } from '@vellora/records/agent/changes/computer-lines.ts'
import { t } from '@vellora/records/core/words.ts'

export const LOOK_NAMES = { light: 'Light', dark: 'Dark', system: 'Same as the system' } as const
const LAYOUT_NAMES = { grid: 'Grid', list: 'List', details: 'Details' } as const

const SETTING_LABELS: Readonly<Record<ComputerLine['setting'], string>> = {
  look: 'Appearance',
  language: 'Language',
  libraryLayout: 'Library layout',
  startWithWindows: 'Start Vellora when you log in',
  keepRunningInTray: 'Keep running in the {place} when closed',
  making: 'Make Posts on this computer',
  clips: 'Clips from Snipwell',
}

export function computerSettingLabel({ setting }: Pick<ComputerLine, 'setting'>, platform: string): string {
  return t(SETTING_LABELS[setting], { place: trayName(platform) })
}

export function computerSettingValue(line: ComputerLine, side: 'from' | 'to'): string {
  // Switching on the setting narrows the type of line, so line[side] fits the table used in each
  // case.
  switch (line.setting) {
    case 'look':
      return t(LOOK_NAMES[line[side]])
    case 'language':
      return LANGUAGE_NAMES[line[side]]
    case 'libraryLayout':
      return t(LAYOUT_NAMES[line[side]])
    case 'clips': {
      const clips = line[side]
      return clips
        ? t('{pipeline}, from {folder}', { pipeline: clips.pipelineName, folder: clips.folder })
        : t('Not set')
    }
    // The remaining settings are read as on or off, so a new setting with another kind of value
    // needs its own case.
    default:
      return line[side] ? t('On') : t('Off')
  }
}

export function trayName(platform: string): string {
  return platform === 'darwin' ? t('menu bar') : t('tray')
}
