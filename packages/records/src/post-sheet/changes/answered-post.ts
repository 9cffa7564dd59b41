import { isTime } from '../../core/parsed.ts'
import { needs, oneOf } from '../../core/shape.ts'
import { t } from '../../core/words.ts'

// What several answers about a Post hold. Each reader says what is wrong in the place of the value.

/** Its id, which has to be that of the Post that was asked about. */
export function answeredPost(askedId: string) {
  return needs(oneOf([askedId]), () =>
    t('The online service answered with another Post than the one asked for.'),
  )
}

/** The state of a Post that is made again. */
export const remakeState = needs(oneOf(['changes_requested']), () =>
  t('The Post is not being remade in the answer.'),
)

export const answeredTime = needs(isTime, () => t('The answer has no time.'))
