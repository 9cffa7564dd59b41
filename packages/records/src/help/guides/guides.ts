import type { Language } from '../../core/words.ts'
import { GUIDE_STEPS, type GuideStep } from './guide-steps.ts'

export const GUIDE_IDS = [
  'home',
  'calendar',
  'post-sheet',
  'manual-making',
  'pipelines',
  'builder',
  'library',
  'stats',
  'members',
  'page-settings',
  'connections',
  'settings',
  'bell',
  'agent',
] as const
export type GuideId = (typeof GUIDE_IDS)[number]

/** A short walk over the main parts of a screen. The name is a key of the word tables. */
export type Guide = { readonly id: GuideId; readonly name: string; readonly steps: readonly GuideStep[] }

/** What a Guide says about one part of a screen. */
export type GuideNote = {
  /** The Guide's id, a full stop and the part's name. */
  readonly target: string
  readonly guide: Readonly<Record<Language, string>>
  readonly note: Readonly<Record<Language, string>>
}

export const GUIDES: Readonly<Record<GuideId, Guide>> = {
  home: guide('home', 'Home'),
  calendar: guide('calendar', 'Calendar'),
  'post-sheet': guide('post-sheet', 'Post sheet'),
  'manual-making': guide('manual-making', 'Manual making'),
  pipelines: guide('pipelines', 'Pipelines'),
  builder: guide('builder', 'Pipeline builder'),
  library: guide('library', 'Library'),
  stats: guide('stats', 'Stats'),
  members: guide('members', 'Members'),
  'page-settings': guide('page-settings', 'Page settings'),
  connections: guide('connections', 'Connections'),
  settings: guide('settings', 'Settings'),
  bell: guide('bell', 'Notification panel'),
  agent: guide('agent', 'Agent panel'),
}

export const ALL_GUIDES: readonly Guide[] = GUIDE_IDS.map(id => GUIDES[id])

function guide(id: GuideId, name: string): Guide {
  return { id, name, steps: GUIDE_STEPS[id] }
}
