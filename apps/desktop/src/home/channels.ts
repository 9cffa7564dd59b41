export const HOME_CHANNELS = {
  state: 'home:state',
  changed: 'home:changed',
  refresh: 'home:refresh',
} as const

export const FIRST_RUN_CHANNELS = {
  read: 'first-run:read',
  keep: 'first-run:keep',
  makePage: 'first-run:make-page',
  channels: 'first-run:channels',
  connectChannel: 'first-run:connect-channel',
  makePipeline: 'first-run:make-pipeline',
  getAiApp: 'first-run:get-ai-app',
} as const

export const GUIDES_CHANNELS = { read: 'guides:read', keep: 'guides:keep' } as const

export const PAGE_CHOICE_CHANNELS = { read: 'page-choice:read', remember: 'page-choice:remember' } as const
