/*
 * Lists the compositions under the names by which a film is opened, each wrapped to take its props
 * as JSON text.
 */
import { type Compositions, fromJson } from './composition.ts'
import { kineticComposition } from './composition-kinetic.ts'
import { lyricsComposition } from './composition-lyrics.ts'
import { promoComposition } from './composition-promo.ts'
import { reelComposition } from './composition-reel.ts'

export const COMPOSITIONS: Compositions = {
  Kinetic: fromJson(kineticComposition),
  Lyrics: fromJson(lyricsComposition),
  Promo: fromJson(promoComposition),
  Reel: fromJson(reelComposition),
}
