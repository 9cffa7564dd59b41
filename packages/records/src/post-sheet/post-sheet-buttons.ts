import { entryWords } from '../actions/action-list.ts'
import { publishNowRefusalText, skippedForLogin } from '../channels/channel-login.ts'
import { joinedWithAnd } from '../core/joined-words.ts'
import { t } from '../core/words.ts'
import { type CostTool, isPaidInDollars } from '../costs/cost-tools.ts'
import { costMoney } from '../costs/cost-words.ts'
import { HELD_BACK_APPROVE } from '../making/autopilot-words.ts'
import { type PipelineFormat, testPostName } from '../posts/pipeline-format.ts'
import { channelLabel, loginMended, type PostChannel } from '../posts/post-channels.ts'
import { CLIP_APPROVE_ANYWAY } from './changes/clip-slot.ts'

export type PostSheetButtonId =
  | 'show_latest'
  | 'approve'
  | 'approve_post_now'
  | 'schedule'
  | 'change_recipe'
  | 'redo'
  | 'start_from_scratch'
  | 'delete'
  | 'pull_back'
  | 'post_now'
  | 'save_approve'
  | 'save'
  | 'save_schedule'
  | 'discard'
  | 'take_over'
  | 'remake_here'
  | 'remake_stop'
  | 'redo_ok'
  | 'cost_review'
  | 'pick_up'
  | 'continue_making'
  | 'let_go'
  | 'retry_step'
  | 'order_again'
  | 'raise_cap'
  | 'retry'
  | 'reconnect'
  | 'publish_now'
  | 'retry_making'
  | 'sign_in'
  | 'make_new'

export type PostSheetIcon = 'check' | 'calendar' | 'userPlus' | 'sparkles' | 'send' | 'redo'

/** A button at the foot of the Post sheet; its label is in the language in force. */
export type PostSheetButton = {
  readonly id: PostSheetButtonId
  readonly label: string
  readonly primary: boolean
  readonly icon: PostSheetIcon | null
  readonly disabled?: true
  /** The label with every Channel named. */
  readonly title?: string
  /** It waits behind the More menu. */
  readonly more?: true
}

/** The buttons of a Post sheet, in the order in which they are drawn, and the line under them. */
export type PostSheetFoot = { readonly buttons: readonly PostSheetButton[]; readonly note: string | null }

export type PublishNowOffer = { readonly button: PostSheetButton; readonly note: string }

type ButtonLook = {
  readonly icon?: PostSheetIcon
  readonly disabled?: boolean
  readonly title?: string
}

const POST_AS_IT_IS = 'Post as it is'
const NO_CHANNEL_TICKED = 'Tick at least one Channel'

export function footButton(id: PostSheetButtonId, label: string, look: ButtonLook = {}): PostSheetButton {
  const { icon = null, disabled, title } = look
  return {
    id,
    label,
    primary: false,
    icon,
    ...(disabled && { disabled }),
    ...(title !== undefined && { title }),
  }
}

/** The button that stands out in its row. */
export function primaryButton(id: PostSheetButtonId, label: string, look?: ButtonLook): PostSheetButton {
  return { ...footButton(id, label, look), primary: true }
}

/** What posts the Channels at once that were passed over because their logins had ended. */
export function publishNowOffer(
  channels: readonly PostChannel[],
  mayConnect: boolean,
): PublishNowOffer | null {
  const skipped = channels.filter(skippedForLogin)
  if (skipped.length === 0) return null
  const ready = skipped.filter(loginMended)
  const waiting = skipped.filter(channel => !loginMended(channel))
  return {
    button: primaryButton('publish_now', t('Publish now'), { disabled: ready.length === 0 }),
    note:
      ready.length === 0
        ? publishNowRefusalText('login_dead', waiting, mayConnect)
        : publishNowNote(labelsOf(ready, channels), labelsOf(waiting, channels)),
  }
}

/** The label of a button that does something on some of a Post's Channels. */
export function failedChannelsButton(
  verb: 'Retry' | 'Reconnect',
  named: readonly PostChannel[],
  channels: readonly PostChannel[],
): { readonly label: string; readonly title?: string } {
  if (named.length === 0) return { label: t(verb) }
  const labelWith = (names: string) =>
    verb === 'Retry' ? t('Retry {names}', { names }) : t('Reconnect {names}', { names })
  const title = labelWith(joinedWithAnd(labelsOf(named, channels)))
  if (named.length === 1) return { label: title }
  const areAll = named.length >= channels.filter(({ included }) => included).length
  const names = areAll ? t('all Channels') : t('{length} Channels', { length: named.length })
  return { label: labelWith(names), title }
}

export function approveButtonLabel({
  heldBack,
  anyway,
  creditMissing,
  postsNow,
}: {
  readonly heldBack: boolean
  /** A Check did not pass. */
  readonly anyway: boolean
  readonly creditMissing: boolean
  readonly postsNow: boolean
}): string {
  if (heldBack && !postsNow) return t(HELD_BACK_APPROVE)
  if (anyway) return t(POST_AS_IT_IS)
  if (creditMissing && !postsNow) return t(CLIP_APPROVE_ANYWAY)
  return entryWords(postsNow ? 'post_now' : 'approve_post').button
}

export function approvePostNowLabel(anyway: boolean): string {
  return anyway ? t('Post now anyway') : t('Approve and post now')
}

/** What stops an approval when a Post goes to no Channel. */
export function approvalChannelProblem(included: number): string | null {
  return included === 0 ? t(NO_CHANNEL_TICKED) : null
}

export function testFootNote(format?: PipelineFormat): string {
  return t(
    "A {testPostName} is never approved. Look at it on its Pipeline's Overview, and turn the Pipeline on from there.",
    { testPostName: testPostName(format) },
  )
}

/** A Credit cap in the unit of its tool. */
export function capAmount(tool: CostTool | null, amount: number): string {
  return tool && isPaidInDollars(tool)
    ? costMoney(amount)
    : `${amount} ${amount === 1 ? t('credit') : t('credits')}`
}

function publishNowNote(ready: readonly string[], waiting: readonly string[]): string {
  const named = joinedWithAnd(ready)
  if (waiting.length === 0) {
    return t('Publish now posts {named}, {why}.', {
      named,
      why:
        ready.length === 1
          ? t('which was skipped because its login ended')
          : t('which were skipped because their logins ended'),
    })
  }
  const joined = joinedWithAnd(waiting)
  return waiting.length === 1
    ? t('Publish now posts {named}. {joined} still has to be connected again.', { named, joined })
    : t('Publish now posts {named}. {joined} still have to be connected again.', { named, joined })
}

function labelsOf(named: readonly PostChannel[], channels: readonly PostChannel[]): readonly string[] {
  return named.map(channel => channelLabel(channel, channels))
}
