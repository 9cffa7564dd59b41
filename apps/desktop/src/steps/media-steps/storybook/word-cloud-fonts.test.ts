import { expect, test } from 'vitest'
import { SHIPPED_FONTS } from '../../../runner/fixtures/test-media.ts'
import {
  missingFontsFailure,
  missingWordCloudFonts,
  wordCloudFontsFromEnvironment,
} from './word-cloud-fonts.ts'

test('every font of the word cloud ships', async () => {
  expect(await missingWordCloudFonts({ folder: '/nowhere', shipped: SHIPPED_FONTS })).toEqual([])
  expect(await missingWordCloudFonts({ folder: '/nowhere' })).toHaveLength(5)
})

test.each([
  [
    { SystemRoot: 'D:\\Windows' },
    'win32',
    /in the Windows fonts folder and in Vellora's own fonts\..* to a folder /,
  ],
  [{}, 'win32', /Looked in C:\\Windows\\Fonts and/],
  [
    { VELLORA_WORD_CLOUD_FONTS: '/fonts' },
    'linux',
    /Looked in the folder VELLORA_WORD_CLOUD_FONTS names.* another folder /,
  ],
  [
    { VELLORA_WORD_CLOUD_FONTS: '' },
    'darwin',
    /Looked in Vellora's own fonts\..* Set VELLORA_WORD_CLOUD_FONTS /,
  ],
] as const)('with %j on %s a missing font says where it was looked for', (env, platform, expected) => {
  const { message } = missingFontsFailure(
    ['arial-black'],
    wordCloudFontsFromEnvironment(env, platform, '/shipped'),
  )
  expect(message).toContain('Missing: Arial Black (ariblk.ttf).')
  expect(message).toMatch(expected)
})
