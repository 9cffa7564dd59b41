import { roundHalfEven } from '@vellora/records/core/rounding.ts'
import { withoutBars } from './picture-bars.ts'
import { cropBox, lanczosResize, type RgbPicture } from './picture-resize.ts'
import { unsharpMask } from './picture-sharpen.ts'

export const PLATE_WIDTH = 1080
export const PLATE_HEIGHT = 1920

/** A painting that is enlarged by more than this is sharpened. */
const SHARPEN_ABOVE = 1.3

/** Scales a painting to cover a plate and cuts out its middle. */
export function fitToPlate(painting: RgbPicture): RgbPicture {
  const bare = withoutBars(painting)
  const scale = Math.max(PLATE_WIDTH / bare.width, PLATE_HEIGHT / bare.height)
  const covering = lanczosResize(bare, roundHalfEven(bare.width * scale), roundHalfEven(bare.height * scale))
  const plate = cropBox(covering, {
    left: Math.floor((covering.width - PLATE_WIDTH) / 2),
    top: Math.floor((covering.height - PLATE_HEIGHT) / 2),
    width: PLATE_WIDTH,
    height: PLATE_HEIGHT,
  })
  return scale > SHARPEN_ABOVE ? unsharpMask(plate) : plate
}
