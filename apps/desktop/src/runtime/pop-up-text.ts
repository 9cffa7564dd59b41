import { shortened } from '@vellora/records/core/cut-text.ts'

type PopUpText = { readonly title: string; readonly body: string }

/** What Windows holds, less the ellipsis and the sign that ends a text. */
const LONGEST_TITLE = 60
const LONGEST_BODY = 252

/** Windows shows no pop-up without a body. */
export function popUpText({ title, body }: PopUpText): PopUpText {
  return { title: shortened(title, LONGEST_TITLE), body: shortened(body || title, LONGEST_BODY) }
}
