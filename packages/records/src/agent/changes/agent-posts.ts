import { platformName } from '../../channels/channel.ts'
import { quoted } from '../../core/agent-quoted.ts'
import { textStart } from '../../core/cut-text.ts'
import { isNotBlank, isOneOf, isWholePositive, trimmedText } from '../../core/parsed.ts'
import { type AddProblem, readFields } from '../../core/read-fields.ts'
import { isRecordId } from '../../core/record-id.ts'
import { t } from '../../core/words.ts'
import type { CostTool } from '../../costs/cost-tools.ts'
import { captionsMissingCredit } from '../../footage/clip/clip-credit.ts'
import { overTotalReceipt } from '../../making/paid/cost-wait.ts'
import { cleanRedoNote } from '../../making/redo/redo-note.ts'
import { remakeFactsOf } from '../../making/remake-place.ts'
import {
  approveRefusalText,
  checkApprovePost,
  checkSendBackPost,
  latestVersionSeen,
} from '../../post-sheet/changes/approval-rules.ts'
import {
  captionSaveRefusalText,
  captionsAfterSave,
  captionsEditable,
  checkCaptionSave,
  creditMissingSaveText,
  readCaptionEdits,
} from '../../post-sheet/changes/caption-save.ts'
import { costApprovalRefusalText } from '../../post-sheet/changes/cost-approval-answers.ts'
import { type FixRefusal, fixRefusalText } from '../../post-sheet/changes/fix-answers.ts'
import { POST_NOW_POST_STATES, postNowRefusalText } from '../../post-sheet/changes/post-now.ts'
import { redoRefusalText } from '../../post-sheet/changes/redo-answers.ts'
import type { PostSheet } from '../../post-sheet/post-sheet.ts'
import { NOBODY_TO_OK } from '../../post-sheet/post-sheet-actions.ts'
import type { PostSheetFoot } from '../../post-sheet/post-sheet-buttons.ts'
import type { PostVersion } from '../../post-sheet/post-version.ts'
import { stuckCard } from '../../post-sheet/stuck-card.ts'
import {
  CAPTION_KEYS,
  type CaptionKey,
  isCaptionKey,
  type PlatformTexts,
} from '../../posts/captions/platform-texts.ts'
import { publishedCaption } from '../../posts/captions/published-captions.ts'
import { postNamedOnSheet } from '../../posts/post-own-name.ts'
import { reachedPlaces } from '../../posts/post-places.ts'
import { postHasSlot } from '../../posts/post-slot.ts'
import {
  type CardClock,
  type ChangeInputs,
  type ChangeRefusal,
  cannotBeDone,
  NOT_MAKER,
  notShown,
  type PreparedCard,
  type ReadAsked,
} from './agent-change-frame.ts'
import { isOffered, postSheetOffer, postTimesOf } from './agent-post-offer.ts'
import {
  CAPTION_GIVEN_MAX,
  type CaptionUndo,
  FIX_REASON_MAX,
  isPostSheetChange,
  type PostFactsShown,
  type PostSheetChange,
  type PostSheetShown,
  postSheetAgentAnswer,
  postSheetRecordLine,
  readCaptionPutBack,
  readPostSheetShown,
} from './agent-post-shown.ts'
import type { CardKind } from './card-kind.ts'
import type { ChangePutBack } from './change-put-back.ts'
import { goesOutShown } from './goes-out-shown.ts'

type OnVersion<Action extends PostSheetChange> = {
  readonly action: Action
  readonly post: string
  readonly version: number
}
export type PostSheetAsked =
  | OnVersion<'approve_post' | 'post_now' | 'fix_post'>
  | (OnVersion<'redo_post'> & { readonly note: string })
  | (OnVersion<'edit_caption'> & { readonly platform: CaptionKey; readonly caption: string })
  /** The Maker OKs the amount that the Post keeps, never one that the agent names. */
  | { readonly action: 'ok_cost'; readonly post: string }

/** The one call of the Post sheet that a card's press makes. */
export type PostSheetStep =
  | { readonly call: 'approve'; readonly version: number }
  | { readonly call: 'fix'; readonly version: number }
  /** With a Version it approves that first. */
  | { readonly call: 'post_now'; readonly version?: number }
  | { readonly call: 'redo'; readonly version: number; readonly note: string }
  | { readonly call: 'save_captions'; readonly version: number; readonly captions: PlatformTexts }
  | { readonly call: 'cost_ok'; readonly tool: CostTool; readonly extra: number }

export type PreparedPostChange = PreparedCard<
  PostSheetShown,
  { readonly step: PostSheetStep; readonly putBack?: ChangePutBack<CaptionUndo> }
>

/** A Post as it stands now, and the Version that the agent speaks of. */
type PostNow = {
  readonly sheet: PostSheet
  readonly latest: PostVersion | undefined
  readonly version: number
  readonly foot: PostSheetFoot
  readonly facts: PostFactsShown & { readonly pageId: string }
  readonly now: number
}

/** How a refusal names the changes. */
const DOING: Readonly<Record<PostSheetChange, string>> = {
  approve_post: 'approve this Post',
  post_now: 'post this Post now',
  redo_post: 'send this Post back with a note',
  edit_caption: 'change that caption',
  fix_post: 'fix this Post',
  ok_cost: "OK this Post's extra cost",
}

export const POST_SHEET_CARDS: CardKind<PostSheetShown, PostSheetAsked> = {
  readAsked: readPostSheetAsked,
  readShown: readPostSheetShown,
  answer: postSheetAgentAnswer,
  line: (card, { phase, pageName }, undoneAt) => postSheetRecordLine(card, phase, pageName, undoneAt),
  readPutBack: readCaptionPutBack,
}

export function readPostSheetAsked(name: string, given: ChangeInputs): ReadAsked<PostSheetAsked> {
  if (!isPostSheetChange(name)) return undefined
  const { note, platform, caption } = given
  const onVersion = (addProblem: AddProblem) => ({
    post: readPostId(name, given, addProblem),
    version: readVersionNumber(name, given, addProblem),
  })
  switch (name) {
    case 'ok_cost':
      return readFields(addProblem => ({ action: name, post: readPostId(name, given, addProblem) }))
    case 'redo_post':
      return readFields(addProblem => ({
        action: name,
        ...onVersion(addProblem),
        note: isNotBlank(note)
          ? note
          : addProblem("The change redo_post takes note: what should change, in the Member's words."),
      }))
    case 'edit_caption':
      return readFields(addProblem => ({
        action: name,
        ...onVersion(addProblem),
        platform: isCaptionKey(platform)
          ? platform
          : addProblem(
              `The change edit_caption takes platform, one of ${CAPTION_KEYS.join(', ')} (youtube is the YouTube title).`,
            ),
        caption:
          typeof caption === 'string' && caption.length <= CAPTION_GIVEN_MAX
            ? caption
            : addProblem('The change edit_caption takes caption: the whole new text of that caption.'),
      }))
    default:
      return readFields(addProblem => ({ action: name, ...onVersion(addProblem) }))
  }
}

export function preparePostSheetChange(
  asked: PostSheetAsked,
  sheet: PostSheet,
  page: CardClock & { readonly pageId: string; readonly clipAt?: string },
): PreparedPostChange {
  const { pageId, timeZone, now } = page
  if (sheet.id !== asked.post || sheet.pageId !== pageId || sheet.deleted) {
    return notShown('That Post is not on this Page.')
  }
  const latest = sheet.versions.at(-1)
  const version = asked.action === 'ok_cost' ? (latest?.number ?? 0) : asked.version
  if (latest && version > latest.number) {
    return notShown(
      `This Post has no Version ${version}: its latest is Version ${latest.number}. Read it again with read_post.`,
    )
  }
  const foot = postSheetOffer(sheet, now, timeZone)
  const post: PostNow = { sheet, latest, version, foot, now, facts: factsOf(sheet, version, page) }
  switch (asked.action) {
    case 'approve_post':
      return prepareApprove(post)
    case 'post_now':
      return sheet.state === 'needs_approval' ? prepareApproveNow(post) : preparePostNow(post)
    case 'redo_post':
      return prepareRedo(post, asked.note)
    case 'edit_caption':
      return prepareCaption(post, asked.platform, asked.caption)
    case 'fix_post':
      return prepareFix(post)
    case 'ok_cost':
      return prepareCostOk(post)
  }
}

function prepareApprove(post: PostNow): PreparedPostChange {
  const { sheet, foot, facts, version } = post
  const check = checkApproval(post)
  if (!check.ok) return cannot('approve_post', approveRefusalText(check.rule, sheet.state))
  if (!isOffered(foot, 'approve')) {
    return cannot('approve_post', foot.note ?? approveRefusalText('not_waiting', sheet.state))
  }
  return { ok: true, card: { ...facts, action: 'approve_post' }, step: { call: 'approve', version } }
}

function prepareApproveNow(post: PostNow): PreparedPostChange {
  const { sheet, foot, facts, version } = post
  const check = checkApproval(post)
  if (!check.ok) return cannot('post_now', approveRefusalText(check.rule, sheet.state))
  const card = { ...facts, action: 'post_now', approving: true } as const
  if (isOffered(foot, 'approve_post_now')) return { ok: true, card, step: { call: 'post_now', version } }
  // An approval after the Post's time posts it by itself.
  if (isOffered(foot, 'approve') && check.value.late) {
    return { ok: true, card, step: { call: 'approve', version } }
  }
  return cannot('post_now', foot.note ?? approveRefusalText('not_waiting', sheet.state))
}

function preparePostNow(post: PostNow): PreparedPostChange {
  const { sheet, foot, facts } = post
  const { state, slotAt } = sheet
  const seen = latestVersionSeen(versionsOf(post))
  if (!seen.ok) return cannot('post_now', approveRefusalText(seen.rule, state))
  if (!isOffered(foot, 'post_now')) {
    const isApproved = isOneOf(POST_NOW_POST_STATES, state) && postHasSlot(slotAt)
    const whyApproved = reachedPlaces(sheet).length > 0 ? 'nothing_waiting' : 'disconnected'
    return cannot('post_now', postNowRefusalText(isApproved ? whyApproved : 'wrong_state', state))
  }
  return { ok: true, card: { ...facts, action: 'post_now' }, step: { call: 'post_now' } }
}

function prepareRedo(post: PostNow, typedNote: string): PreparedPostChange {
  const { sheet, foot, facts, version } = post
  const { state, slotAt, format } = sheet
  const check = checkSendBackPost({ state, ...versionsOf(post) })
  if (!check.ok || !isOffered(foot, 'redo')) {
    const refusal = check.ok ? 'no_maker' : check.rule
    return cannot('redo_post', redoRefusalText(refusal, state, !postHasSlot(slotAt), format))
  }
  const note = cleanRedoNote(typedNote)
  if (!note.ok) {
    const why = note.rule === 'too_long' ? 'it is too long' : 'it says nothing'
    return notShown(`The note cannot be sent: ${why}.`)
  }
  return {
    ok: true,
    card: { ...facts, action: 'redo_post', note: note.value, remake: remakeFactsOf(sheet) },
    step: { call: 'redo', version, note: note.value },
  }
}

function prepareCaption(post: PostNow, key: CaptionKey, typed: string): PreparedPostChange {
  const { sheet, latest, facts, version } = post
  const { id, state, slotAt, access, channels, clip } = sheet
  const trial = !postHasSlot(slotAt)
  const check = checkCaptionSave({ state, trial, latestVersion: latest?.number ?? null, saving: version })
  if (!check.ok) return cannot('edit_caption', captionSaveRefusalText(check.rule, state))
  if (!latest || !captionsEditable(sheet, access)) {
    return cannot('edit_caption', captionSaveRefusalText('not_waiting', state))
  }
  const captions = readCaptionEdits(
    { [key]: typed },
    channels.map(({ platform }) => platform),
  )
  if (!captions.ok) return cannot('edit_caption', captions.problems.join(' '))
  if (!captionsAfterSave(latest, captions.value)) {
    return notShown('That is the caption the Post has already: there is nothing to change.', 'shown')
  }
  const uncredited = clip ? captionsMissingCredit(captions.value, clip.creator) : []
  if (clip && uncredited.length > 0) {
    const text = creditMissingSaveText(uncredited.map(platformName), quoted(clip.creator))
    return cannot('edit_caption', text)
  }
  const restore = latest.editedCaptions[key] ?? null
  const before = publishedCaption(latest, key)
  return {
    ok: true,
    card: {
      ...facts,
      action: 'edit_caption',
      caption: { key, before, after: captions.value[key] ?? '', restore },
    },
    step: { call: 'save_captions', version, captions: captions.value },
    putBack: {
      action: 'edit_caption',
      pageId: facts.pageId,
      steps: [{ postId: id, version, key, restore }],
    },
  }
}

function prepareFix(post: PostNow): PreparedPostChange {
  const { sheet, latest, facts, version } = post
  const { state, slotAt, format } = sheet
  const refuse = (refusal: FixRefusal) =>
    cannot('fix_post', fixRefusalText(refusal, state, !postHasSlot(slotAt), format))
  const check = checkSendBackPost({ state, ...versionsOf(post) })
  if (!check.ok) return refuse(check.rule)
  const fix = latest?.fix
  if (!fix || fix.started) return refuse('no_fix')
  if (fix.maker === 'gone') return refuse('no_maker')
  if (fix.maker === 'other') return NOT_MAKER
  const stuck = stuckCard({ state, checks: latest.checks, fix })
  if (stuck?.action?.kind !== 'fix') {
    // The line tells what the Checks read in the Post.
    return stuck ? cannot('fix_post', quoted(stuck.line)) : refuse('no_fix')
  }
  const { why, voice, reason, cost = [] } = fix
  return {
    ok: true,
    card: {
      ...facts,
      action: 'fix_post',
      fix: { why, voice, reason: reason && textStart(reason, FIX_REASON_MAX), cost },
      remake: remakeFactsOf(post.sheet),
    },
    step: { call: 'fix', version },
  }
}

function prepareCostOk({ sheet, facts }: PostNow): PreparedPostChange {
  const { state, costWait } = sheet
  if (state !== 'waiting_for_cost_approval' || !costWait) {
    return cannot('ok_cost', costApprovalRefusalText('not_waiting', state))
  }
  const { wait, creditCap, maker } = costWait
  if (maker === 'gone') return cannot('ok_cost', t(NOBODY_TO_OK))
  if (maker === 'other') return NOT_MAKER
  const { shortfall } = overTotalReceipt(wait, creditCap)
  if (shortfall) return cannot('ok_cost', `${shortfall.lead} ${shortfall.rest}`)
  return {
    ok: true,
    card: { ...facts, action: 'ok_cost', wait: { ...wait, creditCap } },
    step: { call: 'cost_ok', tool: wait.tool, extra: wait.extra },
  }
}

function cannot(action: PostSheetChange, sentence: string): ChangeRefusal {
  return cannotBeDone(DOING[action], sentence)
}

function readPostId(name: string, { post }: ChangeInputs, addProblem: AddProblem): string | undefined {
  const id = trimmedText(post)
  return isRecordId(id)
    ? id
    : addProblem(`The change ${name} takes post (the Post's id, as the message or read_calendar says it).`)
}

function readVersionNumber(
  name: string,
  { version }: ChangeInputs,
  addProblem: AddProblem,
): number | undefined {
  return isWholePositive(version)
    ? version
    : addProblem(
        `The change ${name} takes version: the number of the Post's Version you read with read_post (its latest).`,
      )
}

function checkApproval(post: PostNow) {
  const { sheet, now } = post
  return checkApprovePost({
    ...postTimesOf(sheet),
    ...versionsOf(post),
    state: sheet.state,
    now,
    late: 'post_now',
  })
}

function versionsOf({ latest, version }: PostNow) {
  return { latestVersion: latest?.number ?? null, approving: version }
}

function factsOf(
  sheet: PostSheet,
  version: number,
  { pageTimeZone, clipAt }: { readonly pageTimeZone: string; readonly clipAt?: string },
): PostNow['facts'] {
  const { pageId, slotAt, publishAt, heldBack, clip, format, versions } = sheet
  const { checks, stamp } = versions.at(-1) ?? {}
  const isChecked = checks?.every(({ passed }) => passed) ?? true
  return {
    pageId,
    post: postNamedOnSheet(sheet, version),
    version,
    ...goesOutShown(sheet, pageTimeZone),
    slotAt,
    publishAt,
    ...(!isChecked && { anyway: true }),
    ...(heldBack && { heldBack: true }),
    ...(clip && { clip: true }),
    ...(clip && clipAt !== undefined && { clipAt }),
    ...(format && { format }),
    ...(stamp !== undefined && { stamp }),
  }
}
