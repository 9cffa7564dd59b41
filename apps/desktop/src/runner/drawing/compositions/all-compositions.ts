import { type Compositions, fromJson } from './composition.ts'
import { kineticComposition } from './composition-kinetic.ts'

export const COMPOSITIONS: Compositions = {
  Kinetic: fromJson(kineticComposition),
}
