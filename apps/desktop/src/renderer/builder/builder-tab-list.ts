import { t } from '@vellora/records/core/words.ts'

export const BUILDER_TABS = [
  { id: 'overview', name: () => t('Overview') },
  { id: 'recipe', name: () => t('Recipe') },
  { id: 'cadence', name: () => t('Cadence and Slots') },
  { id: 'settings', name: () => t('Autonomy and credits') },
  { id: 'ideas', name: () => t('Ideas and assets') },
] as const
export type BuilderTabId = (typeof BUILDER_TABS)[number]['id']

/** The builder's editors that hold a change until it is saved, in the order the guard lists them. */
export const BUILDER_EDITS = [
  'recipeStart',
  'steps',
  'demoSignIn',
  'lessons',
  'textStyle',
  'rulesLook',
  'channels',
  'cadence',
  'endDate',
  'idea',
  'links',
] as const
export type BuilderEdit = (typeof BUILDER_EDITS)[number]

export function builderTabOf(asked: string | undefined): BuilderTabId {
  return BUILDER_TABS.find(({ id }) => id === asked)?.id ?? 'overview'
}
