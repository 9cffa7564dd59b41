import { FONT_SUBSETS, fontFileName } from '@vellora/records/drawing/font-file-names.ts'
import type { PostFont } from '@vellora/records/text-style/post-fonts.ts'

const FOLDER = '../../../../resources/fonts/post'

const ADDRESSES = import.meta.glob<string>('../../../../resources/fonts/post/*.woff2', {
  eager: true,
  query: '?url',
  import: 'default',
})

const declared = new Set<string>()

/** The style that sets words in a Post font. Its files are fetched only when a letter needs them. */
export function postFontStyle({ id, family, weight }: PostFont): { fontFamily: string; fontWeight: number } {
  // Under a name of its own, so that it never joins a family of the window.
  const name = `post-${id}`
  if (!declared.has(id)) {
    declared.add(id)
    // The face added last is tried first.
    for (const subset of FONT_SUBSETS.toReversed()) {
      const address = ADDRESSES[`${FOLDER}/${fontFileName(family, subset, weight)}`]
      if (address)
        document.fonts.add(
          new FontFace(name, `url("${address}")`, { weight: String(weight), display: 'swap' }),
        )
    }
  }
  return { fontFamily: `"${name}", var(--font-sans)`, fontWeight: weight }
}
