import { argv } from './argv.ts'

// FFmpeg draws in BT.601 and says nothing of it, and players read an untagged HD video as BT.709: a brand's colour
// would then differ between the video and its cover.

/** Filters that take frames drawn by FFmpeg, or RGB ones, to BT.709. */
export const TO_BT709 = 'scale=in_color_matrix=bt601:out_color_matrix=bt709:out_range=tv,format=yuv420p'

export const BT709_TAGS = argv`-colorspace bt709 -color_primaries bt709 -color_trc bt709 -color_range tv`

/** The filter that takes a video's frame to a JPEG's colours. Without it FFmpeg copies BT.709 values as BT.601 ones. */
export const TO_JPEG_COLOURS = 'scale=out_color_matrix=bt601:out_range=pc'
