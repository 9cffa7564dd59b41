import { milliseconds } from '@vellora/records/core/rounding.ts'
import {
  type PlacedPicture,
  TALKING_PICTURES,
  talkingPictureMotion,
} from '@vellora/records/footage/talking/talking-picture-places.ts'

/** Lays the pictures, which are the inputs after the cut, and then the captions over the cut. Ends in "[v]". */
export function talkingPictureGraph(pictures: readonly PlacedPicture[], subtitles: string): string {
  const { width, height } = TALKING_PICTURES
  return [
    `[0:v]scale=${width}:${height},setsar=1,format=yuv420p[bg0]`,
    ...pictures.flatMap(pictureChains),
    `[bg${pictures.length}]${subtitles},format=yuv420p[v]`,
  ].join(';')
}

function pictureChains(picture: PlacedPicture, n: number): readonly string[] {
  const { size, start, end } = picture
  const { arrive, leave } = TALKING_PICTURES
  const { x, y, angle } = talkingPictureMotion(picture)
  const turns = angle !== '0'
  // A turning square needs room for its corners.
  const grown = turns ? Math.ceil(size * Math.SQRT2) : size
  const shift = (grown - size) / 2
  const turn = turns ? `,rotate=a='${angle}':c=none:ow=${grown}:oh=${grown}` : ''
  const leaves = milliseconds(Math.max(start, end - leave))
  const fades = `fade=t=in:st=${start}:d=${arrive}:alpha=1,fade=t=out:st=${leaves}:d=${leave}:alpha=1`
  return [
    `[${n + 1}:v]format=rgba,scale=${size}:${size}${turn},${fades}[icon${n}]`,
    `[bg${n}][icon${n}]overlay=x='${x}-${shift}':y='${y}-${shift}':enable='between(t,${start},${end})':eval=frame[bg${n + 1}]`,
  ]
}
