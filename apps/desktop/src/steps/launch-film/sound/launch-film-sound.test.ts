/*
 * Runs the launch film's sound through FFmpeg on made pulse tracks and judges the results rather
 * than the calls. The first test listens to the decoded samples of `final.mp4`; the other two run
 * the Track step over a Music Folder and read its record or its error message. Files that hold
 * only the text "no sound" play the part of audio that cannot be read.
 */
import { expect, test } from 'vitest'
import { ffmpeg, type MediaFolder, mediaFolder, moving, signal } from '../../../runner/fixtures/test-media.ts'
import { HEARING_RATE, heardSamples } from '../../music/heard-samples.ts'
import { pulseSource } from '../../music/made-sounds.ts'
import { filmStep } from '../fixtures/test-film.ts'
import { makeLaunchFilmSound } from './launch-film-sound.ts'
import { launchFilmTrackStep } from './launch-film-track-step.ts'

const filesOf = (post: MediaFolder, ...names: readonly string[]) =>
  names.map(name => ({ id: name, name, file: post.path(name) }))

test('a track is stretched to the film, starts on its first bar, and is levelled with the key taps', async () => {
  const post = await mediaFolder()
  await post.make('Crust.wav', pulseSource(118, 20))
  // The licence of another track stands first in the list, so taking the first licence found would
  // fail. The blank line and the spaces around the right one's text must not reach the record.
  await post.write('A licence.txt', 'Of another track.')
  await post.write('crust LICENSE.md', '\n  Free to use.  \nAlways.')
  const typed = [{ text: 'a b', start: 0.1, framesPerLetter: 3 }]
  // At 120 BPM a bar lasts 2 s, so with the opening of 0.5 s the bars start at 0.5, 2.5, 4.5 and
  // so on. Scene `one` is on a bar, and `two` at 2.8 comes 0.30 s after its bar.
  const scenes = [
    { id: 'one', start: 0.5 },
    { id: 'two', start: 2.8 },
  ]

  const sound = await makeLaunchFilmSound({
    ffmpeg,
    picture: await post.make('drawn.mp4', moving(10)),
    folder: post.path(''),
    plan: { bpm: 120, bars: 30, open: 0.5, fadeBars: 1, fps: 30, scenes, typed },
    musicTracks: filesOf(post, 'A licence.txt', 'Crust.wav', 'crust LICENSE.md'),
    seed: 'post',
    signal,
    recordNote: async () => {},
    recordAssets: async () => {},
  })

  expect(sound).toMatchObject({ music: { title: 'Crust', licence: 'Free to use.' }, tapCount: 2 })
  // From 118 to 120 BPM is a factor of about 1.0169, hence a shift that starts with 1.
  expect(sound.note).toMatch(/sped up 1\.\d+ %.* 1 of 2 scene starts .* two is 0\.30 s after its bar\.$/)
  expect(Math.abs(sound.loudness.lufs + 14)).toBeLessThan(0.5)
  expect(sound.loudness.peak).toBeLessThanOrEqual(-1)
  const heard = await heardSamples({
    ...ffmpeg,
    file: post.path('final.mp4'),
    scratchFile: post.path('raw'),
    signal,
  })
  // Seconds become sample positions through `HEARING_RATE`, and `Math.abs` lets the negative half
  // of a wave count too.
  const peak = (from: number, to: number) =>
    Math.max(...heard.subarray(from * HEARING_RATE, to * HEARING_RATE).map(Math.abs))
  // The first tap falls at 0.1 s, before the first bar at 0.5, so this peak must come from the tap
  // and not from the music.
  expect(peak(0.1, 0.12)).toBeGreaterThan(0.15)
  // The kicks of the first and the fourth bar, each against the moment before it.
  for (const bar of [0.5, 6.5])
    expect(peak(bar, bar + 0.06)).toBeGreaterThan(2 * peak(bar - 0.09, bar - 0.04))
  expect(peak(9.95, 10)).toBeLessThan(0.05)
})

test('the Track step finds the one track that fits, wherever it stands', async () => {
  const post = await mediaFolder()
  // Six unreadable files share the folder with the good track, so the step must get past those
  // that its order puts first.
  const others = Array.from({ length: 6 }, (_, place) => `launch ${place}.mp3`)
  for (const name of others) await post.write(name, 'no sound')
  await post.make('Sunny morning.wav', pulseSource(120, 75))
  const musicTracks = async () => filesOf(post, ...others, 'Sunny morning.wav')
  await post.run(launchFilmTrackStep({ ffmpeg, musicTracks }), filmStep('track'))
  expect(await post.json('track/track.json')).toMatchObject({ track: 'Sunny morning.wav', bpm: 120 })
})

test('the Track step names why each track was passed over', async () => {
  const post = await mediaFolder()
  await post.make('short.wav', pulseSource(120, 15))
  await post.write('damaged.mp3', 'no sound')
  const hear = (...names: readonly string[]) =>
    post.run(
      launchFilmTrackStep({ ffmpeg, musicTracks: async () => filesOf(post, ...names) }),
      filmStep('track'),
    )

  // Each name stands for a different reason: too short, unreadable, and listed but not on disk.
  const { message } = await hear('short.wav', 'damaged.mp3', 'absent.mp3').catch(error => error)

  expect(message).toMatch(/^No track .* Put a track .* make the Post again\. /)
  expect(message).toMatch(/short\.wav: The track has .* too little/)
  expect(message).toContain('FFmpeg could not read damaged.mp3.')
  expect(message).toContain('absent.mp3 is not on this computer')
  await expect(hear('licence.txt')).rejects.toThrow('the Music Folder has no audio file')
})
