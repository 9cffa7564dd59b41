import type {
  READING_PICTURES,
  READING_SOUNDS,
  READING_ZONES,
  ReadingLook,
} from '../../checks/reference/reading-look.ts'
import { type ReadingMeasures, readingPace } from '../../checks/reference/reading-measures.ts'
import type { ReferenceReading } from '../../checks/reference/reference-reading.ts'
import { CUTS_ON_BEAT_SHARE } from './reading-gaps.ts'

const ZONE_WORDS: Readonly<Record<(typeof READING_ZONES)[number], string>> = {
  top: 'at the top',
  upper: 'in the upper third',
  middle: 'in the middle',
  lower: 'in the lower third',
}
const PICTURE_WORDS: Readonly<Record<(typeof READING_PICTURES)[number], string>> = {
  talking: 'a person talking straight to the camera',
  filmed: 'filmed scenes or people, no one talking to the camera',
  drawn: 'drawn, painted or made pictures',
  photos: 'still photos one after another',
  words: 'mostly words on a background',
  screen: 'a recording of a screen',
}
const SOUND_WORDS: Readonly<Record<(typeof READING_SOUNDS)[number], string>> = {
  music: 'music',
  voice: 'a voice',
  voice_and_music: 'a voice and music',
  none: 'no sound',
}

/** The style of a liked video, as an AI is told it. */
export function readingFitLine({ measured, looked }: ReferenceReading): string {
  const { seconds, cuts } = measured
  const { average } = cuts.shotSeconds
  return [
    ...pictureWords(looked),
    `${Math.round(seconds)} s long, ${readingPace(average)} cuts (a new shot about every ${Math.round(average * 10) / 10} s), ${beatWords(measured)}`,
    lineWords(looked),
    `sound: ${SOUND_WORDS[looked.sound]}`,
  ].join('; ')
}

/** A liked video among the files of a request: only its look counts. */
export function referenceVideoFitLine(
  { name }: { readonly name: string },
  reading?: ReferenceReading,
): string {
  const line = `${name}: a video the Member likes, a look for the Posts to follow and never footage to use: what it films is made of the Member's own videos and pictures in the Library, never footage Vellora would have to make`
  if (!reading) return line
  return `${line}. Its style, read by Vellora: ${[readingFitLine(reading), ...drawnWords(reading)].join('; ')}`
}

/** What a Recipe that follows the video can draw of its look. */
function drawnWords({ looked: { colours, words } }: ReferenceReading): readonly string[] {
  return [
    ...(colours.length > 0 ? [`its colours, the most used first: ${colours.join(', ')}`] : []),
    ...(words !== 'none' && words.size === 'big' ? ['few words at a time, in big letters'] : []),
  ]
}

function pictureWords({ picture, popups }: ReadingLook): readonly string[] {
  if (!picture) return []
  return [PICTURE_WORDS[picture] + (popups ? ', with pictures or app windows popping up beside it' : '')]
}

function beatWords({ beat }: ReadingMeasures): string {
  if (!beat.found) return 'no steady beat'
  if (beat.onBeatShare === undefined) return 'a steady beat'
  return beat.onBeatShare >= CUTS_ON_BEAT_SHARE
    ? 'cuts that land on the beat'
    : 'a steady beat its cuts do not follow'
}

function lineWords({ words }: ReadingLook): string {
  if (words === 'none') return 'no words on screen'
  const { line, sit, arrive } = words
  const what = line === 'speech' ? 'captions of what is said' : `words (${line})`
  const places = sit.map(zone => ZONE_WORDS[zone]).join(' or ')
  return `${what} ${places}, ${arrive === 'cut' ? 'just there' : `arriving by ${arrive}`}`
}
