/** What the video of a Post has to be like. */
export const UPLOADED_FORMAT = {
  minWidth: 720,
  minFps: 24,
  maxFps: 60,
  aspect: 9 / 16,
  aspectTolerance: 0.02,
} as const

export const FITTED_SIZE = { width: 1080, height: 1920 } as const

/** The shapes that are made upright; only "taller" is narrower than 9:16. */
export const FIT_KINDS = ['wide', 'square', 'tall', 'taller'] as const
export type FitKind = (typeof FIT_KINDS)[number]

export function isUpright(width: number, height: number): boolean {
  const { aspect, aspectTolerance } = UPLOADED_FORMAT
  return height > width && Math.abs(width / height / aspect - 1) <= aspectTolerance
}

/** The shape of a picture that is not upright. */
export function fitKind(width: number, height: number): FitKind | undefined {
  if (isUpright(width, height)) return undefined
  if (width === height) return 'square'
  if (width > height) return 'wide'
  return width / height < UPLOADED_FORMAT.aspect ? 'taller' : 'tall'
}

/** A picture is cropped where little is lost, else it sits over a blurred copy of itself. */
export function fitHow(kind: FitKind): 'crop' | 'blur' {
  return kind === 'taller' ? 'crop' : 'blur'
}
