import { describe, expect, test } from 'vitest'
import { readCutList } from './cut-list.ts'
import { parseCutFootageStep, parseGeneralDrawingStep, parseMemberFilesStep } from './fresh-steps.ts'

const cut = { n: 1, from: 0, to: 2.5 }

describe('a cut list', () => {
  test('is a list of cuts, or an answer that holds one', () => {
    const box = [0, 10, 100, 50]
    expect(readCutList([{ ...cut, boxes: [] }])).toEqual({ ok: true, value: [cut] })
    expect(readCutList({ cuts: [{ ...cut, boxes: [box] }] })).toEqual({
      ok: true,
      value: [{ ...cut, boxes: [box] }],
    })
  })

  test.each<[string, unknown, readonly string[]]>([
    ['no cuts', { cuts: [] }, ['The cut list holds no cuts.']],
    ['too many', new Array(41).fill(cut), ['The cut list holds 41 cuts; a Post has at most 40.']],
    [
      'bad cuts',
      [
        1,
        { n: 1.5, from: 2, to: 1 },
        { n: 1, to: 1 },
        { ...cut, boxes: [1, 2, 3, 4] },
        {
          ...cut,
          boxes: [
            [0, 0, 1, 1],
            [10, 10, 0, 100],
          ],
        },
      ],
      [
        'Cut 1 is not an object.',
        'Cut 2: n 1.5 is not a file of the footage; write a whole number, counted from 1.',
        'Cut 2: to 1 is not a second after from.',
        'Cut 3: from missing is not a second of the file.',
        'Cut 3: to 1 is not a second after from.',
        'Cut 4: boxes is a list of 1 to 3 boxes, set one above the other.',
        "Cut 5, box 2 is not a box [left, top, width, height] in the video's own pixels.",
      ],
    ],
  ])('with %s is refused as a whole', (_, value, problems) => {
    expect(readCutList(value)).toEqual({ ok: false, problems })
  })
})

describe('cutting footage', () => {
  const parse = (settings: object, reads: readonly string[]) =>
    parseCutFootageStep({ settings: { footage: 'files', ...settings }, reads, writes: 'cut/clip.MP4' })

  test('goes by a list that a step wrote, or by cuts of its own', () => {
    const cutList = 'plan/cuts.json'
    expect(parse({ cutList }, ['files', cutList])).toEqual({ ok: true, value: { footage: 'files', cutList } })
    expect(parse({ cuts: [cut] }, ['files'])).toEqual({ ok: true, value: { footage: 'files', cuts: [cut] } })
  })

  test.each<[string, object, readonly string[]]>([
    [
      'both',
      { cuts: [cut], cutList: 'files' },
      [
        'has both cuts and a cutList; it cuts by one of them.',
        'reads the footage and the cut list, and nothing else (it reads 1).',
      ],
    ],
    [
      'cuts that cannot be read',
      { cuts: [] },
      [
        'has settings.cuts that cannot be cut by: The cut list holds no cuts.',
        'reads the footage and the cut list, and nothing else (it reads 1).',
      ],
    ],
    [
      'a list that it does not read',
      { cutList: 'plan' },
      [
        'needs settings.cutList, the cut list an earlier AI step wrote, as one of the paths it reads, or the cuts written in settings.cuts (it has "plan").',
        'reads the footage and the cut list, and nothing else (it reads 1).',
      ],
    ],
  ])('with %s is refused', (_, settings, problems) => {
    expect(parse(settings, ['files'])).toEqual({ ok: false, problems })
  })
})

test("the Member's files are of one kind, with stills when asked", () => {
  expect(parseMemberFilesStep({ settings: { linked: 'videos', stills: 2.5 } })).toEqual({
    ok: true,
    value: { linked: 'videos', stills: 2.5 },
  })
  expect(
    parseMemberFilesStep({ settings: { linked: 'photos', stills: 0.5, kind: 1 }, reads: ['a'] }),
  ).toEqual({
    ok: false,
    problems: [
      'has the setting "kind", which bringing the Member\'s files does not take (only linked, stills).',
      'needs settings.linked, the kind of the Member\'s files it brings, one of videos, pictures, logo, music, song, texts (it has "photos").',
      'has settings.stills 0.5; it is the seconds between two stills of a video, from 1 to 120.',
      "reads nothing: the files it brings are the Member's, from the Pipeline's Linked assets.",
    ],
  })
})

test('the general Drawing takes no settings and writes a video', () => {
  expect(parseGeneralDrawingStep({ settings: { fps: 30 }, writes: 'drawing/final.mov' })).toEqual({
    ok: false,
    problems: [
      'has the setting "fps", which the general Drawing does not take (only action).',
      'writes "drawing/final.mov", but the general Drawing makes the Post\'s video, so the file it writes must end in .mp4.',
    ],
  })
})
