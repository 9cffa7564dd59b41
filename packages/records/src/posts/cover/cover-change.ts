import { BYTES_IN_A_MEGABYTE } from '../../core/file-size.ts'
import { fieldsOf, isOneOf, type RuleResult } from '../../core/parsed.ts'
import { pictureType } from '../../core/picture-type.ts'
import { t } from '../../core/words.ts'
import { isPostState, type PostState } from '../post-states.ts'

/** The largest cover picture, which is the most that YouTube takes. */
export const COVER_PICTURE_MAX_BYTES = 2 * BYTES_IN_A_MEGABYTE
/** @kept For a service that really posts to Facebook. */
export const FACEBOOK_THUMBNAIL_MAX_BYTES = 10 * BYTES_IN_A_MEGABYTE

export const COVER_CHANGE_REFUSALS = ['cannot_change', 'wrong_version', 'frame_gone'] as const
export type CoverChangeRefusal = (typeof COVER_CHANGE_REFUSALS)[number]

/** Only the online service knows whether Instagram needs a JPEG. */
export const COVER_PICTURE_PROBLEMS = ['empty', 'not_a_picture', 'too_large', 'instagram_needs_jpeg'] as const
export type CoverPictureProblem = (typeof COVER_PICTURE_PROBLEMS)[number]

const CANNOT_CHANGE: Readonly<Partial<Record<PostState, string>>> = {
  published: "This Post is published, so its cover can't be changed any more.",
  publishing: "This Post is going out, so its cover can't be changed any more.",
  failed: "This Post Failed, so its cover can't be changed.",
  expired: "This Post Expired, so its cover can't be changed.",
}

const PICTURE_PROBLEM_TEXTS: Readonly<Record<CoverPictureProblem, string>> = {
  empty: 'That picture is empty. Pick another.',
  not_a_picture: 'That is not a picture Vellora can use as a cover. Use a JPEG or a PNG.',
  too_large:
    'That picture is larger than {megabytes} MB, which is the most YouTube takes of a cover. Pick a smaller one.',
  instagram_needs_jpeg:
    'Instagram takes only a JPEG as a cover, and this Post goes to Instagram. Save that picture as a JPEG and pick it again.',
}

/** Why the online service did not change a cover, and where the Post stands now. */
export function readCoverChangeRefused(
  body: unknown,
): { readonly refusal: CoverChangeRefusal; readonly state: PostState | null } | null {
  const { error, state } = fieldsOf(body)
  if (!isOneOf(COVER_CHANGE_REFUSALS, error)) return null
  return { refusal: error, state: isPostState(state) ? state : null }
}

export function coverChangeRefusalText(refusal: CoverChangeRefusal, state: PostState | null): string {
  switch (refusal) {
    case 'cannot_change':
      return t(
        (state && CANNOT_CHANGE[state]) ?? "This Post's cover can't be changed now. Look at the Post again.",
      )
    case 'wrong_version':
      return t(
        "This Post was made again since you looked at it, so its cover can't be changed on this version. Look at the Post again.",
      )
    case 'frame_gone':
      return t('That frame is not there any more. Pick another, or upload a picture.')
  }
}

/** What the online service found wrong with a picture. */
export function readCoverPictureProblem(body: unknown): CoverPictureProblem | null {
  const { error, problem } = fieldsOf(body)
  if (error === 'too_large') return error
  return error === 'invalid_picture' && isOneOf(COVER_PICTURE_PROBLEMS, problem) ? problem : null
}

export function coverPictureProblemText(problem: CoverPictureProblem): string {
  return t(PICTURE_PROBLEM_TEXTS[problem], { megabytes: COVER_PICTURE_MAX_BYTES / BYTES_IN_A_MEGABYTE })
}

export function checkCoverPicture(
  bytes: Uint8Array,
  most: number = COVER_PICTURE_MAX_BYTES,
): RuleResult<'image/jpeg' | 'image/png', CoverPictureProblem> {
  if (bytes.length === 0) return { ok: false, rule: 'empty' }
  const type = pictureType(bytes)
  if (!type) return { ok: false, rule: 'not_a_picture' }
  return bytes.length > most ? { ok: false, rule: 'too_large' } : { ok: true, value: type }
}
