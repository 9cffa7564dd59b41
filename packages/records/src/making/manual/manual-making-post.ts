import {
  checkedValue,
  fieldsOf,
  isOneOf,
  isRecord,
  isText,
  isTime,
  type ReadResult,
  unreadable,
} from '../../core/parsed.ts'
import { isRecordId } from '../../core/record-id.ts'
import { t } from '../../core/words.ts'
import { isTextColour } from '../../text-style/text-look.ts'
import { type MakingPost, readMakingPost } from '../making-post.ts'

/** A Post that its Maker makes by hand. */
export type ManualMakingPost = {
  readonly post: MakingPost
  readonly pageName: string
  readonly pageColour: string
  readonly pipelineName: string
  readonly goesOutAt: string
  readonly maker: { readonly id: string; readonly username: string }
  /** It is carried on with the video that its last Maker uploaded. */
  readonly uploaded?: true
}

/** Why the online service lets a Post not be made by hand. */
export const MANUAL_MAKING_REFUSALS = [
  'not_manual',
  'not_making',
  'not_maker',
  'other_computer',
  'slot_came',
] as const
export type ManualMakingRefusal = (typeof MANUAL_MAKING_REFUSALS)[number]

const REFUSAL_TEXTS: Readonly<Record<ManualMakingRefusal, string>> = {
  not_manual: 'This Post is not on a Manual Pipeline, so it is not made step by step here.',
  not_making: 'This Post is not being made any more: it was let go, or it is made already.',
  not_maker: "Only the Post's Maker can make it step by step.",
  other_computer: 'This Post is being made on another of your computers. Open it there.',
  slot_came: 'The time this Post goes out has come, so it can no longer be made.',
}

export function readManualMakingPost(body: unknown): ReadResult<ManualMakingPost> {
  if (!isRecord(body)) return unreadable(t("The online service's answer is not a Post to make by hand."))
  const { pageName, pageColour, pipelineName, goesOutAt } = body
  const { id, username } = fieldsOf(body.maker)
  const post = readMakingPost(body.post)
  const maker = isRecordId(id) && isText(username) ? { id, username } : undefined
  const areNames = isText(pageName) && isText(pipelineName)
  const value =
    post && areNames && isTextColour(pageColour) && isTime(goesOutAt) && maker
      ? {
          post,
          pageName,
          pageColour,
          pipelineName,
          goesOutAt,
          maker,
          ...(body.uploaded === true && { uploaded: true as const }),
        }
      : undefined
  return checkedValue(value, [
    !post && t('The Post to make by hand is not one this app can read.'),
    !areNames && t('The Post has no Page name or Pipeline name.'),
    !isTextColour(pageColour) && t("The Post's Page has no colour."),
    !isTime(goesOutAt) && t('The Post has no time it goes out.'),
    !maker && t('The Post has no Maker.'),
  ])
}

export function readManualMakingRefusal(body: unknown): ManualMakingRefusal | null {
  const { error } = fieldsOf(body)
  return isOneOf(MANUAL_MAKING_REFUSALS, error) ? error : null
}

export function manualMakingRefusalText(refusal: ManualMakingRefusal): string {
  return t(REFUSAL_TEXTS[refusal])
}
