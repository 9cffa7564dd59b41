import type { HeardWord } from '../../timings/word-timings.ts'
import type { PlanCut, TalkingPlan, WordRange } from './talking.ts'
import { keyWordsMost, readTalkingPlan } from './talking-plan.ts'
import { keptWords } from './talking-timeline.ts'

/** A change that a person asked for in what a Talking Post kept. */
export type TalkingEdit = WordRange & { readonly kind: 'put_back' | 'cut_out' }

/** An edit that could not be made, and why. */
export type RefusedEdit = { readonly edit: TalkingEdit; readonly problems: readonly string[] }

/** The window writes such lines into the note of a Redo; what follows the numbers is for people. */
const EDIT_LINE = /^Change what Vellora kept: (put back|cut out) words (\d+) to (\d+)\b/

export function readTalkingEditNotes(note: string): readonly TalkingEdit[] {
  return note.split('\n').flatMap(line => readEditLine(line) ?? [])
}

export function isTalkingEditNote(note: string): boolean {
  return readEditLine(note.split('\n', 1)[0] ?? '') !== undefined
}

/** All edits that were ever asked for on a Post, since its plan stays as it was written. */
export function talkingEditsOf(
  fixes: readonly { readonly redo?: { readonly id: string; readonly note: string } }[] = [],
): readonly TalkingEdit[] {
  return fixes.flatMap(({ redo }) => (redo ? readTalkingEditNotes(redo.note) : []))
}

/** Makes edits one after the other; one that breaks the plan's rules is refused alone. */
export function editTalkingPlan(
  plan: TalkingPlan,
  words: readonly HeardWord[],
  edits: readonly TalkingEdit[],
): { readonly plan: TalkingPlan; readonly refused: readonly RefusedEdit[] } {
  const refused: RefusedEdit[] = []
  let current = plan
  for (const edit of edits) {
    const { keep } = current
    if (edit.to >= words.length || edit.from < keep.from || edit.to > keep.to) {
      refused.push({ edit, problems: ['The words are not in the kept part.'] })
      continue
    }
    const read = readTalkingPlan(edited(current, edit), words)
    if (read.ok) current = read.value
    else refused.push({ edit, problems: read.problems })
  }
  return { plan: current, refused }
}

function readEditLine(line: string): TalkingEdit | undefined {
  const [, kind, first, last] = EDIT_LINE.exec(line) ?? []
  const from = Number(first)
  const to = Number(last)
  return from <= to ? { kind: kind === 'put back' ? 'put_back' : 'cut_out', from, to } : undefined
}

function edited(plan: TalkingPlan, edit: TalkingEdit): TalkingPlan {
  return edit.kind === 'put_back' ? putBack(plan, edit) : cutOut(plan, edit)
}

function putBack(plan: TalkingPlan, { from, to }: WordRange): TalkingPlan {
  return { ...plan, cut: plan.cut.filter(stretch => stretch.to < from || stretch.from > to) }
}

function cutOut(plan: TalkingPlan, { from, to }: WordRange): TalkingPlan {
  const isJoined = (stretch: PlanCut) => stretch.to >= from - 1 && stretch.from <= to + 1
  const joined = plan.cut.filter(isJoined)
  const isLeft = (word: number) => word < from || word > to
  const cut: readonly PlanCut[] = [
    ...plan.cut.filter(stretch => !isJoined(stretch)),
    {
      from: Math.min(from, ...joined.map(stretch => stretch.from)),
      to: Math.max(to, ...joined.map(stretch => stretch.to)),
      why: 'not_needed',
    },
  ]
  // Fewer words may have fewer key words; a person's cut is not refused for that.
  const keysMost = keyWordsMost(keptWords({ keep: plan.keep, cut }).length)
  return {
    ...plan,
    cut,
    key: plan.key.filter(isLeft).slice(0, keysMost),
    topics: plan.topics.filter(({ word }) => isLeft(word)),
  }
}
