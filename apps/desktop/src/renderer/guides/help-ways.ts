import { ownValue } from '@vellora/records/core/own-value.ts'
import { t } from '@vellora/records/core/words.ts'
import { ALL_GUIDES, type GuideId } from '@vellora/records/help/guides/guides.ts'
import type { HelpSourceBlock } from '@vellora/records/help/help-source.ts'
import type { MemberAccess } from '@vellora/records/people/page.ts'
import type { PageScope } from '@vellora/records/people/page-choices.ts'
import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'
import { SECTIONS, type Section, type SectionId } from '../logic/sections.ts'
import { guideSteps } from './guide-steps.ts'

/** The target that each entry of Help and Getting started speaks of. */
const ENTRY_TARGETS: Readonly<
  Record<Exclude<HelpSourceBlock['source'], 'guide'>, Readonly<Record<string, string>>>
> = {
  getting_started: {
    'ai-account': 'connections.ai',
    page: 'home.switcher',
    channels: 'connections.tiles',
    pipeline: 'pipelines.new',
    test: 'builder.trial',
    'first-post': 'home.pickup',
    'team-and-phone': 'members.invite',
  },
  help: {
    platforms: 'connections.tiles',
    'ai-account': 'connections.ai',
    access: 'members.access',
    'more-brands': 'home.switcher',
    'page-settings': 'page-settings.rename',
    inviting: 'members.invite',
    members: 'members.list',
    channels: 'connections.tiles',
    notifications: 'settings.notifications',
    settings: 'settings.appearance',
    profile: 'settings.profile',
    deleting: 'page-settings.delete',
    home: 'home.waiting',
    maker: 'home.pickup',
    guides: 'home.help',
    'new-pipeline': 'pipelines.new',
    recipe: 'builder.recipe',
    cadence: 'builder.rows',
    autonomy: 'pipelines.autonomy',
    autopilot: 'pipelines.autonomy',
    'test-post': 'builder.trial',
    approving: 'home.waiting',
    'moving-posts': 'calendar.post',
    'login-expired': 'connections.tiles',
    stats: 'stats.headline',
    engagement: 'stats.headline',
    'best-times': 'stats.best',
    library: 'library.views',
    'adding-files': 'library.drop',
  },
}

type BuilderTab = 'overview' | 'cadence'

const TAB_OF_TARGET: Readonly<Record<string, BuilderTab>> = {
  'builder.goal': 'overview',
  'builder.recipe': 'overview',
  'builder.cadence': 'overview',
  'builder.trial': 'overview',
  'builder.rows': 'cadence',
}

/** The Pipelines that show a tab best. Only one that is not live yet has the test on its Overview. */
const TAB_STATES: Readonly<Record<BuilderTab, readonly PipelineState[]>> = {
  overview: ['draft', 'trial'],
  cadence: ['live', 'paused'],
}

/** Sheets and panels have none: they open only from something on a screen. */
const GUIDE_SCREENS: Readonly<Record<string, SectionId>> = {
  home: 'home',
  calendar: 'calendar',
  pipelines: 'pipelines',
  library: 'library',
  stats: 'stats',
  members: 'members',
  'page-settings': 'page_settings',
  connections: 'connections',
  settings: 'settings',
}

export type HelpWay = {
  readonly screen: SectionId
  readonly target: string
  readonly builderTab?: BuilderTab
  /** The target when no Pipeline is open. */
  readonly otherwise?: string
}

export type ShowMeSituation = {
  readonly scope: PageScope
  readonly access: MemberAccess | undefined
  readonly pipeline: { readonly id: string; readonly name: string } | undefined
  readonly autopilotOpen: boolean
}

export type ShowMeWay = {
  readonly screen: SectionId
  readonly guide: GuideId
  readonly target: string
  /** Where it is, in words. */
  readonly place: string
  readonly pipeline?: { readonly id: string; readonly tab: string }
  /** Better, if the Page has a Pipeline in one of these states. */
  readonly orPipeline?: {
    readonly states: readonly string[]
    readonly tab: string
    readonly guide: GuideId
    readonly target: string
  }
}

/** The guide of a section of the frame. */
export function guideOfScreen(section: SectionId): GuideId | undefined {
  return ALL_GUIDES.find(({ id }) => GUIDE_SCREENS[id] === section)?.id
}

export function helpGuideWay({
  source,
  id,
  target: named,
}: Omit<HelpSourceBlock, 'kind'>): HelpWay | undefined {
  const target = source === 'guide' ? (named ?? id) : ownValue(ENTRY_TARGETS[source], id)
  if (target === undefined) return undefined
  const builderTab = ownValue(TAB_OF_TARGET, target)
  if (builderTab) return { screen: 'pipelines', target, builderTab, otherwise: 'pipelines.card' }
  const screen = ownValue(GUIDE_SCREENS, target.split('.', 1).join())
  return screen && { screen, target }
}

export function showMeWay(
  source: Omit<HelpSourceBlock, 'kind'>,
  situation: ShowMeSituation,
): ShowMeWay | undefined {
  const way = helpGuideWay(source)
  if (!way) return undefined
  const { screen, builderTab: tab } = way
  const { name, needsPage }: Section = SECTIONS[screen]
  const onPage = situation.scope.kind === 'page'
  if (needsPage && !onPage) return undefined

  const pipeline = tab && situation.pipeline
  const target = tab && !pipeline ? (way.otherwise ?? way.target) : way.target
  const access = screen === 'settings' ? undefined : situation.access
  const guideGiving = (key: string) =>
    ALL_GUIDES.find(guide =>
      guideSteps(guide, access, situation.autopilotOpen).some(step => step.target === key),
    )?.id
  const guide = guideGiving(target)
  if (!guide) return undefined
  if (pipeline) {
    return {
      screen,
      guide,
      target,
      place: [t(name), pipeline.name, tab === 'cadence' ? t('Cadence and Slots') : t('Overview')].join(' · '),
      pipeline: { id: pipeline.id, tab },
    }
  }
  const builder = tab && guideGiving(way.target)
  return {
    screen,
    guide,
    target,
    place: t(name),
    ...(builder && { orPipeline: { states: TAB_STATES[tab], tab, guide: builder, target: way.target } }),
  }
}
