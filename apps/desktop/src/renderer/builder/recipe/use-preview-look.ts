import { RECIPE_FONTS, RECIPE_LOOKS } from '@vellora/records/compositions/drawn-text-style.ts'
import type { Step } from '@vellora/records/recipes/recipe.ts'
import { drawnColours, lettersOn } from '@vellora/records/steps/own-colours.ts'
import { postFont } from '@vellora/records/text-style/post-fonts.ts'
import { readableLetters, sizeScale } from '@vellora/records/text-style/text-look.ts'
import { lookCss } from '@vellora/records/text-style/text-look-css.ts'
import { DEFAULT_TEXT_STYLE, type TextStyle } from '@vellora/records/text-style/text-style.ts'
import type { CSSProperties } from 'react'
import { useRead } from '../../kit/state/use-read.ts'
import { PIPELINES_CHANGED } from '../../shared/change-notices.ts'
import { postFontStyle } from '../look/post-font-faces.ts'
import { drawnKindOf } from '../look/text-style-edit.ts'
import { useOwnColours } from '../look/use-own-colours.ts'

/** The styles of a preview's picture, of its words, and of the box behind each of them. */
export type PreviewLook = {
  readonly picture: CSSProperties
  readonly words?: CSSProperties
  readonly box?: string | undefined
  /** The Pipeline's own colours take the place of those picked for each Post. */
  readonly ownColours: boolean
}

/** How Posts on a ground of these colours will look, or `ofWords` over footage. */
export function previewInColours([ground = '', ...others]: readonly string[], ofWords: boolean): PreviewLook {
  if (ofWords) return { picture: {}, words: { color: ground }, ownColours: true }
  return { picture: { '--pv-ground': ground, '--pv-ink': lettersOn(ground, others) }, ownColours: true }
}

/** How the next Posts of a Pipeline will look, as far as it is not up to each of them. */
export function usePreviewLook(pageId: string, pipelineId: string, steps: readonly Step[]): PreviewLook {
  const colours = useOwnColours(pageId, pipelineId)
  const style = useRead(() => window.vellora.textStyle.read(pageId, pipelineId), `${pageId}/${pipelineId}`, {
    refreshOn: PIPELINES_CHANGED,
  })
  return previewLook(steps, colours, style.phase === 'ready' ? style.value : undefined)
}

function previewLook(
  steps: readonly Step[],
  colours: readonly string[],
  style: TextStyle = DEFAULT_TEXT_STYLE,
): PreviewLook {
  const drawn = drawnColours(steps, colours)
  const ownColours = drawn !== undefined && colours.length > 0
  const picture = drawn ? { '--pv-ground': drawn.ground, '--pv-ink': drawn.letters } : {}
  const kind = drawnKindOf(steps)
  if (!kind) return { picture, ownColours }
  const ink = drawn ? readableLetters(style.colour, drawn.ground, drawn.letters) : (style.colour ?? '#ffffff')
  const { letters, box } = lookCss(style.look ?? RECIPE_LOOKS[kind], ink)
  return {
    picture,
    ownColours,
    words: {
      ...postFontStyle(postFont(style.font ?? RECIPE_FONTS[kind])),
      '--pv-scale': sizeScale(style.size),
      color: ink,
      textTransform: style.capitals ? 'uppercase' : undefined,
      textShadow: letters['text-shadow'],
      WebkitTextStroke: letters['-webkit-text-stroke'],
      paintOrder: letters['paint-order'],
    },
    box,
  }
}
