import { t, wordsLanguage } from '@vellora/records/core/words.ts'
import { accessAtLeast, type MemberAccess } from '@vellora/records/people/page.ts'
import { type NoteTip, noteSeen } from '@vellora/records/pipelines/note-tip.ts'
import { type PipelineSuggestion, POST_LINE } from '@vellora/records/pipelines/pipeline-suggestion.ts'
import type { PipelineEntry } from '@vellora/records/pipelines/pipelines-list.ts'
import { suggestionWords } from './agent/ideas-and-lessons.ts'
import { TIPS_ACCESS } from './tips-access.ts'

type KeepsNeedingYou = Extract<PipelineSuggestion, { kind: 'keeps_needing_you' }>

/** One thing noticed in a Pipeline's last Posts. The key is unique on its Page. */
export type HomeTip = {
  readonly key: string
  readonly pageId: string
  readonly pipelineId: string
  readonly pipelineName: string
} & (
  | { readonly kind: 'keeps_needing_you'; readonly suggestion: KeepsNeedingYou }
  | { readonly kind: 'note'; readonly note: NoteTip }
)

export type TipsPage = {
  readonly pageId: string
  readonly access: MemberAccess
  readonly pipelines: readonly Pick<PipelineEntry, 'id' | 'name' | 'suggestion' | 'noteTip'>[]
}

export function homeTips({ pageId, access, pipelines }: TipsPage): readonly HomeTip[] {
  if (!accessAtLeast(access, TIPS_ACCESS)) return []
  const needing = pipelines.flatMap(({ id, name, suggestion }): HomeTip[] =>
    suggestion?.kind === 'keeps_needing_you'
      ? [
          {
            kind: suggestion.kind,
            key: `needing ${id}`,
            pageId,
            pipelineId: id,
            pipelineName: name,
            suggestion,
          },
        ]
      : [],
  )
  const notes = pipelines.flatMap(({ id, name, noteTip: note }): HomeTip[] =>
    note
      ? [{ kind: 'note', key: `${id} ${note.key}`, pageId, pipelineId: id, pipelineName: name, note }]
      : [],
  )
  return [...needing, ...notes]
}

export function tipCardWords(tip: HomeTip) {
  return {
    eyebrow: t('A tip from your Posts'),
    see: t('See the tip'),
    dismiss: t('Not now'),
    dot: t('A tip is waiting'),
    leave: t('Not now'),
    lead: t('One thing I noticed in your Posts since we last talked.'),
    ...(tip.kind === 'note' ? noteTipWords(tip) : needingTipWords(tip)),
  }
}

/** What the agent panel shows when it is opened on a Pipeline that keeps needing the person. */
export function keepsNeedingYouWords({
  pipelineName,
  suggestion,
}: {
  readonly pipelineName: string
  readonly suggestion: KeepsNeedingYou
}) {
  const topics = suggestion.posts.flatMap(({ topic }) => topic ?? [])
  const mostCommonFirst = [...Map.groupBy(topics, topic => topic)].sort(
    ([, one], [, other]) => other.length - one.length,
  )
  return {
    lead: t('Here is what keeps going wrong, from the last 10 Posts of {pipelineName}.', { pipelineName }),
    title: t('{pipelineName} keeps needing you', { pipelineName }),
    sub: t('{pipelineName} · what each Post needed, last 10 Posts', { pipelineName }),
    line: suggestionWords(suggestion).text,
    marks: suggestion.posts.map(({ topic }) => ({
      label: topic ? t(POST_LINE[topic]) : t('Needed nothing from you'),
      on: topic !== null,
    })),
    reasons: mostCommonFirst.map(([topic]) => t(POST_LINE[topic])),
    note: t('The agent offers one change for it on a card. Nothing changes until you press its button.'),
    from: t('From the last 10 Posts of {pipelineName}', { pipelineName }),
  }
}

function noteTipWords({ pipelineName, note: seen }: Extract<HomeTip, { kind: 'note' }>) {
  const note = (wordsLanguage() === 'he' && seen.he) || seen.text
  return {
    title: t('The same thing came up on {count} of the last 10 Posts', { count: noteSeen(seen) }),
    line: t('“{note}” · {pipelineName}', { note, pipelineName }),
    quote: t('“{note}”', { note }),
    sub: t('{pipelineName} · what the Checks saw, last 10 Posts', { pipelineName }),
    marks: seen.seenOn.map(on => ({ label: on ? t('Seen') : t('Not seen'), on })),
    question: t('Make every later Post of {pipelineName} with this in mind?', { pipelineName }),
    act: t('Do this from now on'),
    note: t("It becomes one of the Pipeline's Lessons. Nothing else changes."),
    from: t('From the Checks of {pipelineName}', { pipelineName }),
  }
}

function needingTipWords(tip: Extract<HomeTip, { kind: 'keeps_needing_you' }>) {
  const { title, line, sub, marks, from } = keepsNeedingYouWords(tip)
  return {
    title,
    line,
    quote: undefined,
    sub,
    marks: marks.map(mark => (mark.on ? { ...mark, label: t('Needed you') } : mark)),
    question: t('Look at what keeps going wrong with the agent?'),
    act: suggestionWords(tip.suggestion).act,
    note: t('Nothing changes until you press a button on a card.'),
    from,
  }
}
