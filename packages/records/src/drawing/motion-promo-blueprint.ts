import { BLUEPRINT_FORMAT, type Blueprint, blueprintSeconds, type WordsPart } from '../blueprint/blueprint.ts'
import type { PromoProps } from '../compositions/motion-promo/motion-promo-props.ts'
import type { CaptionGroup } from '../timings/caption-groups.ts'

/** The props of a promo as a Blueprint, so that it can be checked like any drawn Post. */
export function motionPromoToBlueprint(
  props: Pick<PromoProps, 'width' | 'height' | 'fps' | 'frames' | 'scenes' | 'captions'>,
): Blueprint {
  const { width, height, fps } = props
  const scenes = props.scenes.map(({ from, frames, ...rest }) => ({
    ...inSeconds(from, frames, fps),
    ...rest,
  }))
  return {
    blueprint: BLUEPRINT_FORMAT,
    size: [width, height],
    fps,
    length: blueprintSeconds(props.frames, fps),
    parts: [
      { id: 'scenes', kind: 'scene', draws: 'promo_scene', items: scenes },
      motionPromoCaptionsPart(props.captions, fps),
      { id: 'voice', kind: 'sound', role: 'voice', from: { step: 'voice' } },
      { id: 'music', kind: 'sound', role: 'music', from: { step: 'music' }, under: 'voice' },
    ],
  }
}

export function motionPromoCaptionsPart(captions: readonly CaptionGroup[], fps: number): WordsPart {
  const items = captions.map(({ from, frames, words }) => ({
    text: words.map(({ text }) => text).join(' '),
    ...inSeconds(from, frames, fps),
  }))
  return { id: 'captions', kind: 'words', zone: 'lower', items }
}

function inSeconds(from: number, frames: number, fps: number) {
  return { from: blueprintSeconds(from, fps), to: blueprintSeconds(from + frames, fps) }
}
