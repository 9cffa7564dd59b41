/*
 * Walks the shared road in English with the light look, giving the texts to type and choose.
 */
import { test } from 'vitest'
import { goTheWholeRoad } from './whole-road.ts'

test('a new person gets from the sign-up to the Stats of a first Post, in English', () =>
  goTheWholeRoad({
    language: 'en',
    look: 'light',
    page: 'Juniper Bakehouse',
    wish: '3-second cards',
    daily: 'Every day',
  }))
