import {
  checkStoredLogo,
  type LogoProblem,
  PAGE_LOGO_PICTURE_MAX_SIDE,
  PAGE_LOGO_SIDE_MIN,
  pictureProblemText,
  readPageLogo,
  readPageLogoProblem,
} from './page-logo.ts'

/** The pictures that a person may pick; the photo that is kept is always a PNG. */
export const USER_PHOTO_MIME = { png: 'image/png', jpeg: 'image/jpeg', webp: 'image/webp' } as const
export const USER_PHOTO_FILE_MAX_BYTES = 5 * 1024 * 1024
export const USER_PHOTO_PICTURE_MIN_SIDE = PAGE_LOGO_SIDE_MIN
export const USER_PHOTO_PICTURE_MAX_SIDE = PAGE_LOGO_PICTURE_MAX_SIDE

/** A person's photo is kept under the rules of a Page's logo. */
export type PhotoProblem = LogoProblem
export const checkStoredPhoto = checkStoredLogo
export const readUserPhoto = readPageLogo
/** @kept A photo's source shares the logo's reader. */
export const readUserPhotoProblem = readPageLogoProblem

const PHOTO_TEXTS = {
  type: 'A photo has to be a PNG, JPG or WebP picture. Pick one of those, or save the picture as one of them first.',
  too_large:
    'That file is {size}, and a photo can be at most {most}. Pick a smaller file, or save the picture again at a smaller size.',
  too_small:
    'That picture is {width} by {height} pixels. A photo needs at least {least} by {least} to stay sharp. Pick a bigger picture.',
  too_big_picture:
    'That picture is {width} by {height} pixels, more than Vellora can open. Save it again with no more than {most} pixels on a side.',
  not_square: 'Vellora could not make a square of that picture. Pick it again.',
}

export function userPhotoProblemText(problem: PhotoProblem): string {
  return pictureProblemText(problem, PHOTO_TEXTS)
}
