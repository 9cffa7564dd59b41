/*
 * Walks the shared road in Hebrew with the dark look, which also turns on its search for Latin
 * texts.
 */
import { test } from 'vitest'
import { goTheWholeRoad } from './whole-road.ts'

test('a new person gets from the sign-up to the Stats of a first Post, in Hebrew', () =>
  goTheWholeRoad({
    language: 'he',
    look: 'dark',
    page: 'מאפיית ערער',
    wish: 'כרטיסים של 3 שניות',
    daily: 'כל יום',
  }))
