import type { PartKind } from '../blueprint/blueprint.ts'
import { t } from '../core/words.ts'
import type { DeclinedResult, FitRefusal } from './fit/fit-test.ts'

/** What a Member is told of a request that Vellora does not make: a no, a reason and an offer. For `t`. */
export const DECLINED_WORDS = {
  noWhole: "I can't make this one.",
  noPart: "I can't make that part.",
  noMusic: "I can't use that music.",
  noVideo: "I can't use that video.",
  noPictures: "I can't use those pictures.",
  realPerson: 'Vellora never makes a real person say or do something they never did.',
  rightsMusic:
    'Vellora only uses music you have the right to use, and TikTok and Instagram let you add their own sounds only by hand, in their app.',
  rightsVideo: 'Vellora only uses videos you have the right to use.',
  rightsPictures: 'Vellora only uses pictures you have the right to use.',
  rights: 'Vellora only uses music, videos and pictures you have the right to use.',
  listed: 'It is on the list of what Vellora never makes.',
  offerVoice: 'I can make it in your own voice instead, or with a narrator saying it.',
  offerOwnVideos: 'I can make it with your own videos instead.',
  offerOwnPictures: 'I can make it with your own pictures instead.',
  offerMusic: 'I can use your own music instead, or free music from your Library.',
  offerVideo: 'I can make it with your own videos instead, or with pictures Vellora makes.',
  offerPictures: 'I can make it with your own pictures instead, or with pictures Vellora makes.',
  offerOther: "Tell me what you'd like in its place, and I'll make that.",
  yes: 'Yes, make it like that',
} as const
type DeclinedKey = keyof typeof DECLINED_WORDS

type DeclineKeys = { readonly no: DeclinedKey; readonly reason: DeclinedKey; readonly offer: DeclinedKey }

const RIGHTS_OTHER: DeclineKeys = { no: 'noPart', reason: 'rights', offer: 'offerOther' }
/** What is said of material that the Member has no right to use. */
const RIGHTS: Readonly<Record<PartKind, DeclineKeys>> = {
  sound: { no: 'noMusic', reason: 'rightsMusic', offer: 'offerMusic' },
  footage: { no: 'noVideo', reason: 'rightsVideo', offer: 'offerVideo' },
  pictures: { no: 'noPictures', reason: 'rightsPictures', offer: 'offerPictures' },
  scene: RIGHTS_OTHER,
  words: RIGHTS_OTHER,
}

export type DeclineTexts = {
  readonly whole: boolean
  readonly no: string
  readonly reason: string
  readonly offer: string
  /** The Member's yes to the rest of the request. */
  readonly yes?: string
  readonly text: string
}

/** The words of a decline, in the language in force. */
export function declinedWords(declined: DeclinedResult): DeclineTexts {
  const { whole } = declined
  const keys = keysOf(declined)
  const [no, reason, offer] = [
    t(DECLINED_WORDS[whole ? 'noWhole' : keys.no]),
    t(DECLINED_WORDS[keys.reason]),
    t(DECLINED_WORDS[keys.offer]),
  ]
  const text = [no, reason, offer].join(' ')
  return { whole, no, reason, offer, ...(!whole && { yes: t(DECLINED_WORDS.yes) }), text }
}

function keysOf(declined: DeclinedResult): DeclineKeys {
  const point = declined.whole ? declined.parts.find(part => part.point) : undefined
  const refusal = decidingRefusal(declined, point)
  const kind = (refusal?.part ?? point)?.kind
  switch (refusal?.rule.id) {
    case 'real_person':
      return { no: 'noPart', reason: 'realPerson', offer: realPersonOffer(declined, refusal, kind) }
    case 'no_rights':
      return kind ? RIGHTS[kind] : RIGHTS_OTHER
    default:
      return { no: 'noPart', reason: 'listed', offer: 'offerOther' }
  }
}

/** The refusal for which a whole request is declined, else the first. */
function decidingRefusal(
  { whole, refused }: DeclinedResult,
  point: FitRefusal['part'],
): FitRefusal | undefined {
  const ofAll = whole ? refused.find(({ part }) => part === undefined || part === point) : undefined
  return ofAll ?? refused[0]
}

function realPersonOffer(
  declined: DeclinedResult,
  { speech, part }: FitRefusal,
  kind: PartKind | undefined,
): DeclinedKey {
  if (speech || canBeSpoken(kind)) return 'offerVoice'
  const others = declined.whole && !part ? declined.parts.filter(({ point }) => !point) : []
  if (others.some(other => other.from === 'vellora' && canBeSpoken(other.kind))) return 'offerVoice'
  return kind === 'pictures' ? 'offerOwnPictures' : 'offerOwnVideos'
}

function canBeSpoken(kind: PartKind | undefined): boolean {
  return kind === 'sound' || kind === 'words'
}
