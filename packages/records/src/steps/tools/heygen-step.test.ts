/*
 * Checks parseHeygenVideoStep with one step that it accepts and one that breaks eight rules at
 * once. The problems are compared as an exact list, so rewording a sentence or moving a check in
 * the parser fails here.
 */
import { expect, test } from 'vitest'
import { parseHeygenVideoStep } from './heygen-step.ts'

const reads = ['script/script.json']

test('a presenter says the script that the step reads', () => {
  // The action is missing here and the result still says video, because only a different action is
  // a problem.
  expect(
    parseHeygenVideoStep({ settings: { avatar_id: ' Ann ', resolution: '4k', seconds: 0.5 }, reads }),
  ).toEqual({
    ok: true,
    value: {
      tool: 'heygen',
      action: 'video',
      avatarId: 'Ann',
      resolution: '4k',
      seconds: 0.5,
      input: reads[0],
    },
  })
})

test('everything that HeyGen would not take is said at once', () => {
  // The id is 121 characters with its space, one over the limit, 1800.5 is just over the longest
  // length, and "4K" fails because the capital letter counts.
  const settings = {
    action: 'picture',
    // The spaces count: HeyGen's ids have none.
    avatar_id: `${'a'.repeat(120)} `,
    voice_id: '',
    aspect_ratio: '3:4',
    resolution: '4K',
    seconds: 1800.5,
    avatar: 'Ann',
  }
  expect(parseHeygenVideoStep({ settings, reads: [] })).toEqual({
    ok: false,
    problems: [
      'has settings.action "picture"; a HeyGen step makes a "video".',
      'has the setting "avatar", which a HeyGen step does not have (only action, avatar_id, voice_id, aspect_ratio, resolution, seconds).',
      "needs avatar_id: the avatar look's id from HeyGen, up to 120 characters.",
      "needs voice_id: the voice look's id from HeyGen, up to 120 characters.",
      'has aspect_ratio "3:4"; HeyGen takes auto, 16:9, 9:16, 4:5, 5:4, 1:1.',
      'has resolution "4K"; HeyGen takes 720p, 1080p, 4k.',
      'has seconds that is not a length from 1 to 1800 seconds.',
      'reads 0 files; a HeyGen step reads one, the script the presenter says.',
    ],
  })
})
