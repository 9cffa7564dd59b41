import type { IconName } from './icons.ts'

/** The state colours of the design tokens, and a grey for what has no state. */
export type Tone =
  | 'idea'
  | 'creating'
  | 'approval'
  | 'changes'
  | 'approved'
  | 'scheduled'
  | 'publishing'
  | 'published'
  | 'failed'
  | 'unclaimed'
  | 'expired'
  | 'waiting'
  | 'cost'
  | 'neutral'

export const TONE_ICONS: Readonly<Record<Tone, IconName>> = {
  idea: 'idea',
  creating: 'sparkles',
  approval: 'eye',
  changes: 'pen',
  approved: 'check',
  scheduled: 'calendar',
  publishing: 'upload',
  published: 'checkCircle',
  failed: 'alert',
  unclaimed: 'hand',
  expired: 'clockOff',
  waiting: 'pause',
  cost: 'coin',
  neutral: 'circle',
}
