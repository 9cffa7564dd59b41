import type { MediaFacts } from './probe-media.ts'

/** FFmpeg's filter for a picture that fills a frame: what reaches past the frame is cut off. */
export function fillFrame(width: number, height: number): string {
  return `scale=${width}:${height}:force_original_aspect_ratio=increase,crop=${width}:${height}`
}

export type PictureKind = Pick<
  NonNullable<MediaFacts['video']>,
  'hasOblongPixels' | 'isInterlaced' | 'isHlg' | 'isUntaggedHd'
>

/** What stands before the other filters of a video, so that it comes out neither combed, squashed nor pale. */
export function usualPicture(video: PictureKind | undefined): string {
  const whole = video?.isInterlaced ? 'bwdif=mode=send_frame:deint=interlaced,' : ''
  const squared = video?.hasOblongPixels ? "scale='round(iw*max(sar,1))':'round(ih/min(sar,1))'," : ''
  return `${whole}${usualColours(video)}${squared}`
}

/**
 * Takes a phone's HDR to BT.709, with its white, at three quarters of its range, near the top. An HD video that doesn't
 * say its colours is read as BT.709, as players do; FFmpeg would take it for BT.601.
 */
export function usualColours(video: PictureKind | undefined): string {
  if (video?.isUntaggedHd) return 'setparams=colorspace=bt709:color_primaries=bt709:color_trc=bt709,'
  if (!video?.isHlg) return ''
  const light = 'if(lt(val,126),1.13*(val-16),if(lt(val,180),1.46*(val-16)-36,0.28*(val-16)+158))'
  const colour = '128+1.25*(val-128)'
  return `colorspace=iall=bt2020:all=bt709:format=yuv420p,lutyuv=y='16+${light}':u='${colour}':v='${colour}',`
}
