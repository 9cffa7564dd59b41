/*
 * Builds the buttons and the note at the foot of a Post's sheet, both while the Post is being
 * changed and while it is looked at for approval. Everything is worked out from the `FootFacts`
 * passed in, and nothing is kept between calls. Both feet ask the same helpers whether approval is
 * blocked and whether a Channel can be reached, so they agree on when approving is disabled. The
 * labels and notes follow from those answers, and their checks run in order of priority.
 */
import { entryWords } from '../actions/action-list.ts'
import { t } from '../core/words.ts'
import { ALL_DISCONNECTED } from './changes/approval-rules.ts'
import { includedWords } from './channels-foot.ts'
import type { FootFacts, PostSheetFootInput } from './foot-facts.ts'
import {
  approvalChannelProblem,
  approveButtonLabel,
  approvePostNowLabel,
  footButton,
  type PostSheetButton,
  type PostSheetButtonId,
  type PostSheetFoot,
  primaryButton,
  testFootNote,
} from './post-sheet-buttons.ts'
import { stuckCard } from './stuck-card.ts'

/** What stays in the row while the card of what is left stands above it. */
const STUCK_ROW: readonly PostSheetButtonId[] = ['approve', 'redo', 'change_recipe']

/** In a small window they would need a row of their own. */
const SELDOM_PRESSED: readonly PostSheetButtonId[] = ['start_from_scratch', 'delete']

/** The foot while the person changes the Post. */
export function editFoot(facts: FootFacts, edit: NonNullable<PostSheetFootInput['edit']>): PostSheetFoot {
  const { state, approvable, postsNow, anyway } = facts
  const approving = approvable && state === 'needs_approval'
  // Saving would approve the Post, and approving it would post it now, so scheduling is offered as
  // a second way to save.
  const missed = approving && postsNow
  // The edit's own problem goes first. An approval problem counts only when saving also approves,
  // so a Post in another state can be saved with no Channel picked.
  const blocked = edit.problem ?? (approving ? approvalProblemOf(facts) : null)
  const disabled = blocked !== null
  // This stops posting now but not `save_schedule`, which looks at `disabled` alone: a Channel may
  // be connected again by the new time.
  const unreached = missed && reachesNone(facts)
  const schedule = anyway ? t('Save & schedule anyway') : t('Save & schedule')
  return {
    buttons: [
      primaryButton(approving ? 'save_approve' : 'save', saveLabel(facts, approving, missed), {
        icon: 'check',
        disabled: disabled || unreached,
      }),
      ...(missed ? [footButton('save_schedule', schedule, { icon: 'calendar', disabled })] : []),
      footButton('discard', t('Discard changes')),
    ],
    note: blocked ?? (unreached ? t(ALL_DISCONNECTED) : editNote(facts, approving, missed)),
  }
}

export function needsApprovalFoot(facts: FootFacts): PostSheetFoot {
  const { state, checks, fix } = facts
  const stuck = stuckCard({ state, checks, fix })
  const buttons = approvalButtons(facts)
  // When the stuck card has an action of its own, `first` is undefined and no button here is
  // primary, so two choices don't compete.
  const first = stuck?.action ? undefined : firstChoice(facts)
  return {
    buttons: buttons.map(button => ({
      ...button,
      primary: button.id === first,
      ...(waitsInMenu(button.id, facts, stuck !== null) && { more: true }),
    })),
    note: approvalNote(facts, stuck !== null),
  }
}

/**
 * While stuck, whatever is not in `STUCK_ROW` moves to the menu. Otherwise the seldom pressed
 * buttons move there, and only if the Post is approvable; if it isn't, "Start from scratch" stays
 * in the row.
 */
function waitsInMenu(id: PostSheetButtonId, { approvable }: FootFacts, isStuck: boolean): boolean {
  return isStuck ? !STUCK_ROW.includes(id) : approvable && SELDOM_PRESSED.includes(id)
}

function approvalButtons(facts: FootFacts): readonly PostSheetButton[] {
  const { approvable, postsNow, anyway, manual } = facts
  const unreached = reachesNone(facts)
  const disabled = approvalProblemOf(facts) !== null
  const approve = approveButtonLabel({
    heldBack: facts.heldBack ?? false,
    anyway,
    creditMissing: facts.creditMissing ?? false,
    postsNow,
  })
  // The counterpart of the approve button: scheduling when approving would post now, and posting
  // now when approving would wait for its time. Posting now is left out below when no Channel is
  // reached, while scheduling is still offered.
  const otherTime = postsNow
    ? footButton('schedule', anyway ? t('Schedule anyway') : t('Schedule'), { icon: 'calendar', disabled })
    : footButton('approve_post_now', approvePostNowLabel(anyway), { icon: 'send', disabled })
  // A maker that isn't known still allows a remake; only 'gone' takes away both remake buttons.
  const canRemake = (facts.maker ?? facts.fix?.maker) !== 'gone'
  return [
    ...(recipeMayHelp(facts)
      ? [footButton('change_recipe', t('Change the Recipe'), { icon: 'sparkles' })]
      : []),
    ...(approvable
      ? [footButton('approve', approve, { icon: 'check', disabled: disabled || (postsNow && unreached) })]
      : []),
    ...(approvable && (postsNow || !unreached) ? [otherTime] : []),
    ...(canRemake ? [footButton('redo', t('Redo with notes'), { icon: 'redo' })] : []),
    ...(canRemake && !manual
      ? [footButton('start_from_scratch', t('Start from scratch'), { icon: 'sparkles' })]
      : []),
    ...(approvable ? [footButton('delete', entryWords('delete_post').button)] : []),
  ]
}

/** The button that stands out while no card above the foot has the first choice. */
function firstChoice(facts: FootFacts): PostSheetButtonId {
  // Uses the same test that puts `change_recipe` in the row, so the choice always has its button.
  if (recipeMayHelp(facts)) return 'change_recipe'
  return facts.approvable ? 'approve' : 'redo'
}

/** A Clip's steps are always the same, and none of them cuts. */
function recipeMayHelp({ recipeChange, clip }: FootFacts): boolean {
  return recipeChange !== null && !clip
}

/**
 * The first note that applies wins. With no Channel included that is told before
 * `approvalProblem`, and posting now is told before being stuck.
 */
function approvalNote(facts: FootFacts, isStuck: boolean): string | null {
  const { approvable, included, reached, approvalProblem, postsNow, channels, format } = facts
  if (!approvable) return testFootNote(format)
  if (included === 0) {
    return (
      (channels.length > 0 ? approvalChannelProblem(included) : null) ??
      t('Pick a Channel in Channels and times before approving.')
    )
  }
  if (approvalProblem) return approvalProblem
  if (reachesNone(facts)) return t(ALL_DISCONNECTED)
  const plural = includedWords(reached)
  if (postsNow) return t('Post it now on {plural}, or schedule it for a new time.', { plural })
  if (isStuck) return t("It won't publish until it is fixed or someone approves it.")
  return included > 1 ? t('One approval covers {plural}.', { plural }) : null
}

/** Before its time it can be approved all the same: a Channel may be connected again by then. */
function reachesNone({ included, reached }: FootFacts): boolean {
  // With no Channel included this is false, so that case gets the note about picking a Channel and
  // not the one about disconnected Channels.
  return included > 0 && reached === 0
}

function approvalProblemOf({ included, approvalProblem }: FootFacts): string | null {
  return approvalChannelProblem(included) ?? approvalProblem ?? null
}

/**
 * The order decides where several facts hold. A held-back Post whose approval would post it now
 * skips the second line and gets "Save & post anyway" if `anyway` is set, else "Save & post now".
 * A missing credit counts only when none of the earlier cases applied.
 */
function saveLabel(
  { heldBack, anyway, creditMissing }: FootFacts,
  approving: boolean,
  missed: boolean,
): string {
  if (!approving) return t('Save')
  if (heldBack && !missed) return t('Save & approve anyway')
  if (anyway) return t('Save & post anyway')
  if (missed) return t('Save & post now')
  return creditMissing ? t('Save & approve anyway') : t('Save & Approve')
}

function editNote({ state }: FootFacts, approving: boolean, missed: boolean): string {
  if (missed) return t('Saving approves it. Post it now, or schedule it for a new time.')
  if (approving) return t("Saving approves it, so it isn't approved twice.")
  return state === 'scheduled' ? t('Saving keeps it approved.') : t('Saving keeps the changes on this Post.')
}
