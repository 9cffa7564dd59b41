import { t } from '../core/words.ts'

export const PICK_UP_TONIGHT_TITLE = "Pick up tonight's Post"

export function pickUpTonightBellText({
  post,
  slot,
}: {
  readonly post: string
  readonly slot: string | null
}): string {
  return t(
    'Pick up {post}{when} by 21:00 so Grok paints its pictures tonight. Say OK on the Pipeline to have it picked up by itself.',
    { post, when: slot === null ? '' : ` (${slot})` },
  )
}
