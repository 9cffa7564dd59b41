/*
 * Builds the wording of a Post's sheet: how its checks went, why it was held back, a row for a
 * Version, what was paid and when it goes out. The callers pass in the present time and the zone,
 * and get finished text back. Sure costs and possible ones travel apart: `spentLines` words the
 * amounts, and `perhapsCost` must be told whether a sure cost stands beside it, since that decides
 * if it says "more". A check has no number of its own here. Its number is its place in the list
 * plus one, so the list must keep the order of the check tables.
 */
import { CHECKS } from '@vellora/records/checks/checks.ts'
import { PICTURE_CHECKS } from '@vellora/records/checks/steps/picture-and-story-checks.ts'
import { checkReasonLine } from '@vellora/records/checks/words/check-reason-words.ts'
import { capitalised } from '@vellora/records/core/capitalised.ts'
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { t } from '@vellora/records/core/words.ts'
import type { SpentByTool } from '@vellora/records/costs/spent-by-tool.ts'
import { isStartFromScratchNote } from '@vellora/records/making/redo/redo-note.ts'
import type { PostSheet } from '@vellora/records/post-sheet/post-sheet.ts'
import { postSheetSlot } from '@vellora/records/post-sheet/post-sheet-times.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import type { VersionCheck } from '@vellora/records/post-sheet/version-checks.ts'
import { testPostName } from '@vellora/records/posts/pipeline-format.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import type { PostState } from '@vellora/records/posts/post-states.ts'
import { publishingTime } from '@vellora/records/posts/publishing-time.ts'
import { spentLines } from '../costs.ts'
import { goesOutTimes } from './goes-out-words.ts'
import { dayAndTime } from './post-channels.ts'

/**
 * Null reads as "Not run yet" in `checksLine`, and an empty list as "No Check applies".
 * `checksReason` treats the two alike, as checks that did not run.
 */
type Checks = readonly VersionCheck[] | null

type FailedCheck = {
  readonly number: number
  readonly name: string
  readonly heading: string
  /**
   * Null where the check stored no reason, or one of nothing but spaces.
   */
  readonly reason: string | null
}

type HeldBackWords = {
  readonly because: string
  /**
   * The note if there is one, otherwise the reason as a sentence of its own.
   */
  readonly short: string
  readonly failed: readonly FailedCheck[]
  readonly note: string | null
}

/**
 * With five checks, of which the second and fourth failed and one was not run, `text` names checks
 * 2 and 4 with "(1 not run)" behind them, and `failed` is 2.
 */
export function checksLine(checks: Checks): { readonly text: string; readonly failed: number } {
  if (!checks) return { text: t('Not run yet'), failed: 0 }
  // `passed` alone decides. An entry marked `notRun` is listed as failed too, unless its `passed`
  // is true.
  const failed = checks.flatMap(({ passed }, index) => (passed ? [] : String(index + 1)))
  const skipped = checks.filter(({ notRun }) => notRun).length
  const ran = checks.length - skipped
  if (failed.length > 0) {
    const text = t("Didn't pass: check{ending} {numbers}{skipped}", {
      ending: failed.length === 1 ? '' : 's',
      numbers: joinedWithAnd(failed),
      skipped: skipped > 0 ? t(' ({skipped} not run)', { skipped }) : '',
    })
    return { text, failed: failed.length }
  }
  // Reached by an empty list and by one where no check was run; it keeps the line below from
  // saying "0 of 0 passed".
  if (ran === 0) return { text: t('No Check applies'), failed: 0 }
  const value = skipped > 0 ? t(', {skipped} not run', { skipped }) : ''
  // Nothing failed at this point, so what ran also passed, and one number fills both places: six
  // checks with two not run give "4 of 4 passed, 2 not run".
  return { text: t('{passed} of {passed} passed{skipped}', { passed: ran, skipped: value }), failed: 0 }
}

export function heldBackWords(
  checks: Checks,
  isPictures: boolean,
  fixKept: boolean,
  stored: string | null,
): HeldBackWords {
  // Names and titles are found by index, so the table must be the one that the checks were run
  // from. A check past its end is called by its number.
  const table = isPictures ? PICTURE_CHECKS : CHECKS
  const failed = (checks ?? []).flatMap(({ passed, reason, he }, index) => {
    if (passed) return []
    const number = index + 1
    const known = table[index]
    return {
      number,
      name: known ? t(known.name) : t('Check {number}', { number }),
      heading: t("Didn't pass check {number}: {title}", {
        number,
        title: known ? t(known.title) : t('Not passed'),
      }),
      reason: reason?.trim() ? checkReasonLine(reason.trim(), number, he) : null,
    }
  })
  const byChecks = checksReason(failed, checks, fixKept)
  const reason = byChecks ?? t('it could not be Scheduled as it was made')
  // The stored text counts only where the checks explain nothing; then it also replaces the
  // general reason in `short`, though not in `because`.
  const note = byChecks === undefined && stored?.trim() ? t(stored.trim()) : null
  return {
    because: t('Autopilot held it back because {reason}.', { reason }),
    short: note ?? `${capitalised(reason)}.`,
    failed,
    note,
  }
}

/** Nothing is left to wait for, also where the Post's time is still ahead. */
const OUT_OR_OVER: readonly PostState[] = ['publishing', 'published', 'expired']

/** The Version that a Redo has started: listed, but with nothing to show yet. */
export function isBeingMade({ redo, checks }: PostVersion): boolean {
  // Both halves are needed: without a redo, null checks just mean that they have not run, and a
  // redo with checks has something to show.
  return redo !== null && checks === null
}

export function lengthLabel(seconds: number): string {
  // Rounding comes before the split into minutes and seconds: 59.6 gives 1:00, where rounding the
  // seconds last would give 0:60. There are no hours, so 3600 gives 60:00.
  const whole = Math.round(seconds)
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}

export function versionRow(
  version: PostVersion,
  now: number,
  zone: string,
  hasStopped: boolean,
): Readonly<Record<'label' | 'title' | 'detail', string> & { perhaps: string | undefined }> {
  // `versionCost` may return an empty list, and then the detail is the date alone, with no
  // separator after it.
  return {
    label: `v${version.number}`,
    title: versionTitle(version),
    detail: [dayAndTime(version.createdAt, now, zone), ...versionCost(version, hasStopped)].join(' · '),
    perhaps: perhapsCost(version.perhapsSpent, { besides: spentLines(version.spent ?? {}).length > 0 }),
  }
}

/** What was paid for Versions that are not finished, in as many lines as it takes. */
export function spentSoFarLines({
  soFar,
  unfinished,
}: Pick<PostSheet, 'soFar' | 'unfinished'>): readonly string[] {
  // `soFar` wins over `unfinished`. With neither, both costs are empty and no line comes out.
  const { spent = {}, perhaps = {} } = soFar ?? unfinished ?? {}
  const words = joinedWithAnd(spentLines(spent))
  if (words !== '') {
    const more = perhapsCost(perhaps, { besides: true })
    const line = soFar
      ? t('Spent on it: {words}', { words })
      : t('Spent on unfinished versions: {words}', { words })
    return [line, ...(more === undefined ? [] : [more])]
  }
  // No sure amount to add to, so the possible cost stands alone, worded without "more".
  const alone = perhapsCost(perhaps, { besides: false })
  return alone === undefined ? [] : [alone]
}

/** What orders that were never answered may have cost, `besides` what was surely paid. */
export function perhapsCost(
  perhaps: SpentByTool = {},
  { besides }: { readonly besides: boolean },
): string | undefined {
  const words = joinedWithAnd(spentLines(perhaps))
  if (words === '') return undefined
  return besides
    ? t('Perhaps {words} more, for an order that was never answered', { words })
    : t('Perhaps {words}, for an order that was never answered', { words })
}

/** When it goes out, by the one time that the Calendar names too. */
export function slotLine(
  post: Pick<PostSheet, 'state' | 'slotAt' | 'publishAt' | 'format' | 'channels' | 'stories'>,
  now: number,
  zone: string,
): string {
  // Has to come first: the code below works out a time to go out, which a Post without a slot
  // lacks.
  if (!postHasSlot(post.slotAt))
    return t('{testPostTitle} · never published', { testPostTitle: capitalised(testPostName(post.format)) })
  const { at } = goesOutTimes(post, publishingTime(post), now, zone)
  const { day, time, until } = postSheetSlot(at, now, zone)
  const value = until && !OUT_OR_OVER.includes(post.state) ? ` · ${until}` : ''
  // "Slot" is said only where the time shown is the slot itself; another time stands without the
  // word.
  return at === post.slotAt
    ? t('Slot {day} {time}{more}', { day, time, more: value })
    : `${day} ${time}${value}`
}

function versionCost(version: PostVersion, hasStopped: boolean): readonly string[] {
  if (isBeingMade(version)) return [hasStopped ? t('Not finished') : t('Being made')]
  const words = joinedWithAnd(spentLines(version.spent ?? {}))
  if (words === '') return []
  // What was paid for the Versions before it is in there.
  return [version.number === 1 ? words : t('{words} in all', { words })]
}

/**
 * The number is looked at before the note, so Version 1 is "First version" whatever its note. An
 * empty note counts as none.
 */
function versionTitle({ number, redoNote }: PostVersion): string {
  if (number === 1) return t('First version')
  if (!redoNote) return t('Remade')
  return isStartFromScratchNote(redoNote)
    ? t('Made again from scratch')
    : t('Redo: "{redoNote}"', { redoNote })
}

/**
 * Failed checks come before a kept fix, so the strongest reason is told. Undefined means that the
 * checks do not explain it, which is what lets `heldBackWords` turn to the stored note.
 */
function checksReason(failed: readonly FailedCheck[], checks: Checks, fixKept: boolean): string | undefined {
  if (failed.length > 0)
    return t('{failedNames} did not pass', { failedNames: joinedWithAnd(failed.map(({ name }) => name)) })
  if (!checks?.length) return t('its Checks did not run')
  return fixKept ? t('the Checks found something a fix would change') : undefined
}
