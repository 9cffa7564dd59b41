/*
 * Turns a `PipelinesList` into what a screen shows: sorted cards, the access that decides who may
 * change something, and lines of text. The functions hold no state and do not change the list they
 * are given; the time comes in as `now`.
 */
import { t } from '@vellora/records/core/words.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import type { PipelineState } from '@vellora/records/pipelines/pipeline.ts'
import { POST_LINE, type RecentPost } from '@vellora/records/pipelines/pipeline-suggestion.ts'
import type { PipelinesList } from '@vellora/records/pipelines/pipelines-list.ts'
import { homeSlotLabel } from '@vellora/records/posts/slot-label.ts'
import { type PipelineListCard, pipelineListCard } from '../../logic/pipelines/pipelines.ts'
import type { ActionPage } from '../listed-action.ts'

/** The Pipelines whose new Posts are awaited, each with the time since when. */
export type JustResumed = ReadonlyMap<string, number>

/**
 * Lower comes first. A trial and a draft share 2, and since `toSorted` is stable they stay in the
 * order the list had: draft, live, trial becomes live, draft, trial.
 */
const PLACES: Readonly<Record<PipelineState, number>> = { live: 0, paused: 1, trial: 2, draft: 2, ended: 3 }

export function pipelineCards(
  list: PipelinesList,
  now: number,
  justResumed: JustResumed,
  viewer?: string,
): readonly PipelineListCard[] {
  return list.pipelines
    .toSorted((first, second) => PLACES[first.state] - PLACES[second.state])
    .map(entry =>
      pipelineListCard(entry, list.pageTimeZone, now, { isFilling: justResumed.has(entry.id), viewer }),
    )
}

/** The list without the deleted Posts whose Slots were given back. */
export function withoutGivenBack(list: PipelinesList, givenBack: ReadonlySet<string>): PipelinesList {
  // The same object when there is nothing to take out, so whoever compares by identity sees no
  // change.
  if (givenBack.size === 0) return list
  // A Post goes just when it is deleted and its id is in `givenBack`; one that fits half of this
  // stays.
  const pipelines = list.pipelines.map(entry => ({
    ...entry,
    posts: entry.posts.filter(({ id, deleted }) => !(deleted && givenBack.has(id))),
  }))
  return { ...list, pipelines }
}

export function cardStillFilling({ body }: PipelineListCard): boolean {
  return body.kind === 'slots' && body.slots.some(({ kind }) => kind === 'filling')
}

export function pageOfList({ access, pageName }: PipelinesList): ActionPage {
  return { access, name: pageName }
}

/** Planning new Pipelines takes the same access. */
export function mayChangePipelines({ access }: Pick<PipelinesList, 'access'>): boolean {
  return accessAtLeast(access, 'editor')
}

export function pipelinesViewerLine(pageName: string): string {
  return t('You are a Viewer on {pageName}, so its Pipelines are read only.', { pageName })
}

export function lastPostLine({ slotAt, topic }: RecentPost, now: number, timeZone: string): string {
  // A null `topic` cannot be looked up in `POST_LINE`, so it gets words of its own.
  return `${homeSlotLabel(slotAt, now, timeZone)} · ${topic === null ? t('Needed nothing from you') : t(POST_LINE[topic])}`
}

export function copiedWords(name: string): string {
  return t('Copied. {name} is a draft.', { name })
}
