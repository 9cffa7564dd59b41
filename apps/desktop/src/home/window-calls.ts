import type { AiAccount } from '@vellora/records/accounts/ai-accounts.ts'
import type { ConnectablePlatform } from '@vellora/records/channels/connectable-platforms.ts'
import type { WizardChannel } from '@vellora/records/channels/wizard-channels.ts'
import type { GuideRecord } from '@vellora/records/help/guides/guide-record.ts'
import type { HomeState } from '@vellora/records/home/home-rows.ts'
import type { FirstRun } from '@vellora/records/people/first-run.ts'
import type { MyPage } from '@vellora/records/people/my-pages.ts'
import type { NotNowRecord } from '@vellora/records/people/not-now.ts'
import type { PageScope } from '@vellora/records/people/page-choices.ts'
import type { TypedWords } from '@vellora/records/people/typed-words.ts'
import type { MadePipeline } from '@vellora/records/pipelines/first-pipeline.ts'
import { call, push, tryCall } from '@vellora/records/window/window-call.ts'

/** Home's calls: the person's Pages, and the Posts that ask something of them. */
export const HOME_CHANNELS = {
  state: call<[], HomeState>('home:state'),
  changed: push<HomeState>('home:changed'),
  /** For after a read that failed. What it brings arrives as a change. */
  refresh: call<[], void>('home:refresh'),
}

/** The first run's calls: how far the signed-in person got, and what its steps make. */
export const FIRST_RUN_CHANNELS = {
  read: call<[], FirstRun | undefined>('first-run:read'),
  keep: call<[run: FirstRun], void>('first-run:keep'),
  makePage: tryCall<[typed: Pick<MyPage, 'name' | 'colour'>], MyPage>('first-run:make-page'),
  channels: tryCall<[pageId: string], readonly WizardChannel[]>('first-run:channels'),
  /** Opens the platform's login in the browser. The Channel shows in a later read. */
  connectChannel: tryCall<[pageId: string, platform: ConnectablePlatform], null>('first-run:connect-channel'),
  makePipeline: tryCall<[pageId: string, typed: { readonly goal: string }], MadePipeline>(
    'first-run:make-pipeline',
  ),
  getAiApp: tryCall<[account: AiAccount], null>('first-run:get-ai-app'),
}

/** The window's calls about guides: which have opened for the person, and whether they open by themselves. */
export const GUIDES_CHANNELS = {
  read: call<[], GuideRecord | undefined>('guides:read'),
  keep: call<[record: GuideRecord], void>('guides:keep'),
}

/** The window's calls about tips: the keys of those that the person has answered on this Computer, by Page. */
export const TIPS_CHANNELS = {
  answered: call<[], NotNowRecord>('tips:answered'),
  answer: call<[pageId: string, key: string], NotNowRecord>('tips:answer'),
}

/** The editors' calls: what is typed in them and not saved, which outlives the window. */
export const TYPED_WORDS_CHANNELS = {
  read: call<[userId: string], TypedWords>('typed-words:read'),
  /** Null forgets them. */
  keep: call<[userId: string, place: string, words: string | null], void>('typed-words:keep'),
}

/** The Page switcher's calls: the Page, or all Pages, that the person last chose to see on this Computer. */
export const PAGE_CHOICE_CHANNELS = {
  /** The Page may be gone by now. */
  read: call<[], PageScope | undefined>('page-choice:read'),
  remember: call<[scope: PageScope], void>('page-choice:remember'),
}
