import { capitalised } from '../core/capitalised.ts'
import { isPositive, isText } from '../core/parsed.ts'
import { rounded } from '../core/rounding.ts'
import { t, tn } from '../core/words.ts'
import { isMadePicturesStep, TALKING_MADE } from '../footage/talking/talking-pictures.ts'
import { CAP_TOOLS, type CapTool, type CostTool, isCostTool } from './cost-tools.ts'
import { type CostKind, costNumber } from './cost-words.ts'
import { DEFAULT_HEYGEN_SECONDS, heygenCost, heygenJobWords } from './heygen-price.ts'

/** What a price needs to know of a Recipe's step. */
export type PricedStep = {
  readonly id: string
  readonly name: string
  readonly kind: string
  readonly tool?: string
  readonly settings: Readonly<Record<string, unknown>>
}

/** What one Post is taken to use. */
export type CostEstimate = {
  readonly narrationCharacters: number
  readonly plates: number
  /** The plates are planned. Before that, `plates` is the most that is paid for. */
  readonly platesPlanned?: true
  readonly creditsPerPlate: number
  /** A music bed's price, in credits. */
  readonly musicCharacters: number
  readonly talkingPictures?: number
  readonly creditsPerPicture?: number
  readonly heygenSeconds?: number
}

/** One thing that a Recipe will buy. */
export type PaidStep = {
  readonly tool: CostTool
  readonly step: string
  readonly job: string
  readonly amount: number
  readonly kind: CostKind
  /** On lines that set money aside for fixes. */
  readonly fixes?: true
}

export const STORYBOOK_ESTIMATE: CostEstimate = {
  narrationCharacters: 1100,
  plates: 25,
  creditsPerPlate: 1.5,
  musicCharacters: 1700,
}

const ELEVENLABS_CREDITS_PER_CHARACTER = 1

const FREE_TOOLS = ['grok', 'canva']
const MODEL_NAMES = new Map([['flux_2', 'FLUX.2']])

type Offer = Omit<PaidStep, 'step'>

type PictureLook = { readonly model?: unknown; readonly variant?: unknown; readonly aspectRatio?: unknown }

/** What a Recipe's steps cost, in their order. Throws for a step without a price. */
export function paidStepsOf(
  steps: readonly PricedStep[],
  estimate: CostEstimate = STORYBOOK_ESTIMATE,
): readonly PaidStep[] {
  return steps.flatMap(step => {
    const offer = offerOf(step, estimate)
    return offer ? [{ step: step.name, ...offer }] : []
  })
}

/** The tool that a step pays. */
export function toolPaidBy(step: Pick<PricedStep, 'kind' | 'tool' | 'settings'>): CostTool | undefined {
  if (isMadePicturesStep(step)) return 'higgsfield'
  return step.kind === 'tool' && isCostTool(step.tool) ? step.tool : undefined
}

/** The tools on which a Post can meet its Credit cap. Higgsfield paints the plates that Grok does not. */
export function cappedToolsOf(
  steps: readonly Pick<PricedStep, 'kind' | 'tool' | 'settings'>[],
): readonly CapTool[] {
  const paid = steps.map(step =>
    step.kind === 'tool' && step.tool === 'grok' ? 'higgsfield' : toolPaidBy(step),
  )
  return CAP_TOOLS.filter(tool => paid.includes(tool))
}

function offerOf(step: PricedStep, estimate: CostEstimate): Offer | undefined {
  if (isMadePicturesStep(step)) return talkingPicturesOffer(estimate)
  const { kind, tool, settings } = step
  if (kind !== 'tool' || (tool !== undefined && FREE_TOOLS.includes(tool))) return undefined
  if (tool === 'heygen') return heygenOffer(settings.seconds, estimate)
  switch (`${tool} ${settings.action}`) {
    case 'elevenlabs text_to_speech':
      return narrationOffer(estimate)
    case 'elevenlabs compose_music':
      return {
        tool: 'elevenlabs',
        job: t('A music bed under the voice, if ElevenLabs makes it'),
        amount: estimate.musicCharacters,
        kind: 'up_to',
      }
    case 'higgsfield plate':
      return platesOffer(1, settings, estimate)
    case 'higgsfield plates':
      return platesOffer(estimate.plates, settings, estimate, !estimate.platesPlanned)
    default:
      throw new Error(
        `The step "${step.name}" (${tool ?? 'no tool'}, ${settings.action ?? 'no action'}) is one Vellora cannot put a price on yet.`,
      )
  }
}

function talkingPicturesOffer(estimate: CostEstimate): Offer {
  const count = estimate.talkingPictures ?? TALKING_MADE.pictures
  const pictures = tn(count, '{costNumber} 3D picture', '{costNumber} 3D pictures', {
    costNumber: costNumber(count),
  })
  return {
    tool: 'higgsfield',
    job: withLook(pictures, TALKING_MADE.look),
    amount: rounded(count * (estimate.creditsPerPicture ?? TALKING_MADE.credits)),
    kind: 'about',
  }
}

function narrationOffer({ narrationCharacters }: CostEstimate): Offer {
  const credits = narrationCharacters * ELEVENLABS_CREDITS_PER_CHARACTER
  return {
    tool: 'elevenlabs',
    job: t('Narration, about {costNumber} credits', { costNumber: costNumber(credits) }),
    amount: credits,
    kind: 'about',
  }
}

function platesOffer(
  count: number,
  settings: PricedStep['settings'],
  estimate: CostEstimate,
  isMost = false,
): Offer {
  const { model, variant, aspect_ratio: aspectRatio } = settings
  const look = { model, variant, aspectRatio }
  const plates = tn(count, '{costNumber} plate', '{costNumber} plates', { costNumber: costNumber(count) })
  return {
    tool: 'higgsfield',
    job: withLook(isMost ? capitalised(t('up to {words}', { words: plates })) : plates, look),
    amount: rounded(count * estimate.creditsPerPlate),
    kind: isMost ? 'up_to' : 'exact',
  }
}

function heygenOffer(asked: unknown, estimate: CostEstimate): Offer {
  const seconds = isPositive(asked) ? asked : (estimate.heygenSeconds ?? DEFAULT_HEYGEN_SECONDS)
  return { tool: 'heygen', job: heygenJobWords(seconds), amount: heygenCost(seconds), kind: 'about' }
}

function withLook(plates: string, look: PictureLook): string {
  const words = lookWords(look)
  return words === '' ? plates : t('{plates}, {look}', { plates, look: words })
}

/** A picture's look in words: "FLUX.2 pro at 9:16". */
function lookWords({ model, variant, aspectRatio }: PictureLook): string {
  return [
    isText(model) ? (MODEL_NAMES.get(model) ?? model) : '',
    isText(variant) ? variant : '',
    isText(aspectRatio) ? t('at {shape}', { shape: aspectRatio }) : '',
  ]
    .filter(isText)
    .join(' ')
}
