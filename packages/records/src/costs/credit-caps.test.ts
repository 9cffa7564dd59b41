import { expect, test } from 'vitest'
import { readCreditCaps } from './credit-caps.ts'

test.each([{}, { creditCaps: null }, { creditCaps: { higgsfield: 12.3 } }])(
  '%j holds no Credit caps',
  body => {
    expect(readCreditCaps(body).ok).toBe(false)
  },
)
