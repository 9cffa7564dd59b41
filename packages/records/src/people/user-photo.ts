import { describeFileSize } from '../core/file-size.ts'
import { t } from '../core/words.ts'
import {
  checkStoredLogo,
  type LogoProblem,
  PAGE_LOGO_PICTURE_MAX_SIDE,
  PAGE_LOGO_SIDE_MIN,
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

export function userPhotoProblemText(problem: PhotoProblem): string {
  switch (problem.rule) {
    case 'type':
      return t(
        'A photo has to be a PNG, JPG or WebP picture. Pick one of those, or save the picture as one of them first.',
      )
    case 'empty':
      return t('That file is empty. Pick the picture again.')
    case 'too_large':
      return t(
        'That file is {size}, and a photo can be at most {most}. Pick a smaller file, or save the picture again at a smaller size.',
        {
          size: describeFileSize(problem.bytes),
          most: describeFileSize(problem.limit),
        },
      )
    case 'too_small':
      return t(
        'That picture is {width} by {height} pixels. A photo needs at least {least} by {least} to stay sharp. Pick a bigger picture.',
        {
          width: problem.width,
          height: problem.height,
          least: USER_PHOTO_PICTURE_MIN_SIDE,
        },
      )
    case 'too_big_picture':
      return t(
        'That picture is {width} by {height} pixels, more than Vellora can open. Save it again with no more than {most} pixels on a side.',
        { width: problem.width, height: problem.height, most: USER_PHOTO_PICTURE_MAX_SIDE },
      )
    case 'not_square':
      return t('Vellora could not make a square of that picture. Pick it again.')
    case 'unreadable':
      return t('Vellora could not open that picture. Pick another file, or save the picture again as a PNG.')
  }
}
