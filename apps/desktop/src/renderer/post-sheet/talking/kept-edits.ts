import { sameJson } from '@vellora/records/core/same-json.ts'
import { t } from '@vellora/records/core/words.ts'
import type { TalkingEdit } from '@vellora/records/footage/talking/talking-edits.ts'
import type { KeptLine, KeptRecord, OtherPart } from '@vellora/records/footage/talking/talking-kept.ts'
import type { SnappedPost } from '@vellora/records/footage/talking/talking-snap.ts'
import { keptWordsNote } from '../../logic/agent/kept-words.ts'

/** Why a line may not be put back, or cut out. */
export function cutRefusal({ lines, seconds, shortest, longest }: KeptRecord, line: KeptLine): string | null {
  if (line.cut) {
    return seconds + line.seconds > longest
      ? t('Putting this back would make the Post longer than {count} s.', { count: longest })
      : null
  }
  if (lines.filter(({ cut }) => !cut).length <= 1) return t('This is all that is left of the Post.')
  return seconds - line.seconds < shortest
    ? t('Cutting this would make the Post shorter than {count} s.', { count: shortest })
    : null
}

/** The lines that these edits cut out or put back, as far as they still stand there to be changed. */
export function turnedLines(
  kept: KeptRecord | undefined,
  edits: readonly TalkingEdit[] = [],
): readonly KeptLine[] {
  return (kept?.lines ?? []).filter(line => edits.some(edit => sameJson(edit, editOf(line))))
}

export function editOf({ from, to, cut }: KeptLine): TalkingEdit {
  return { kind: cut ? 'put_back' : 'cut_out', from, to }
}

/** What would be kept once the `turned` lines are cut out or put back. */
export function keptAfter(kept: KeptRecord, turned: readonly KeptLine[]): KeptRecord {
  const isTurned = ({ from }: KeptLine) => turned.some(line => line.from === from)
  return {
    ...kept,
    seconds: turned.reduce((sum, { cut, seconds }) => sum + (cut ? seconds : -seconds), kept.seconds),
    lines: kept.lines.map(line =>
      isTurned(line) ? { ...line, cut: line.cut ? undefined : 'not_needed' } : line,
    ),
  }
}

/** The Redo note that asks for it. */
export function keptEditNote(turned: readonly KeptLine[]): string {
  return keptWordsNote(turned.map(line => ({ ...editOf(line), text: line.text })))
}

/** The clip's other good parts that no Post was made of yet. */
export function partsToSnap(
  kept: KeptRecord | undefined,
  snapped: readonly SnappedPost[] = [],
): readonly OtherPart[] {
  return (kept?.more ?? []).filter(
    ({ from, to }) => !snapped.some(made => made.from === from && made.to === to),
  )
}
