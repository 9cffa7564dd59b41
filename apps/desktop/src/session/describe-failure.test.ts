import { expect, test } from 'vitest'
import { describeFailure } from './describe-failure.ts'
import { LibraryCacheError } from './library-cache-error.ts'

test('a failure is one line with its codes, details and at most three causes', () => {
  const deep = new Error('fourth', { cause: new Error('fifth') })
  const refused = Object.assign(new TypeError('no\n  route', { cause: deep }), { code: 'ENETUNREACH' })
  const failure = new LibraryCacheError('It did not work.', true, {
    cause: new Error('second', { cause: refused }),
    detail: 'answered 500',
  })
  expect(describeFailure(failure)).toBe(
    'LibraryCacheError: It did not work. (answered 500), caused by Error: second, caused by TypeError ENETUNREACH: no route, caused by Error: fourth',
  )
  expect(describeFailure('text')).toBe('something that was not an Error was thrown')
})
