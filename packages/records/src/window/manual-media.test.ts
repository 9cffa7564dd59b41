import { expect, test } from 'vitest'
import {
  manualMediaAddress,
  manualMediaKindOf,
  manualStepPictureAddress,
  manualStepPictureOf,
  manualStepPlayableAddress,
  manualStepPlayableOf,
  mediaPathAt,
} from './manual-media.ts'

test('addresses of a Post that is made by hand read back', () => {
  const picture = manualStepPictureAddress('voice over/1', 12, '1-2')
  expect(manualStepPictureOf(picture)).toEqual({ step: 'voice over/1', number: 12 })
  expect(manualStepPlayableOf(manualStepPlayableAddress('voice over/1', '1-2'))).toBe('voice over/1')
  expect(manualMediaKindOf(manualMediaAddress('video', '1-2'))).toBe('video')
})

test.each([
  'vellora-media://manual/video/',
  'vellora-media://library/video',
  'vellora-media://noa@manual/video',
  'https://manual/video',
  'vellora-media://manual/step-picture/voice/0',
  'vellora-media://manual/step-picture/voice/012',
  'vellora-media://manual/step-picture/voice/1000',
  'vellora-media://manual/step-picture/%E0%A4%A/1',
  'video',
])('%s shows nothing', address => {
  expect([manualMediaKindOf(address), manualStepPictureOf(address)]).toEqual([undefined, undefined])
})

test('an address on another host has a path only without a query', () => {
  expect(mediaPathAt('vellora-media://library/a/b', 'library')).toBe('/a/b')
  expect(mediaPathAt('vellora-media://library/a?v=1', 'library')).toBeUndefined()
  expect(mediaPathAt('vellora-media://library/a#v', 'library')).toBeUndefined()
})
