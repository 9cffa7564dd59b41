/*
 * Pins down how a typed web address is read: one table of accepted inputs with the exact url and
 * host, one of refused inputs with their single sentence. The two tables meet at the limits, such
 * as 300 and 301 characters.
 */
import { expect, test } from 'vitest'
import { parseProductAddress } from './product-address.ts'

// The scheme is filled in when none is typed: http for a loopback host, https for others.
// `a.shop.localhost` gets https because one label at most may stand before `localhost` for it to
// count as loopback.
test.each([
  ['app.example.com', 'https://app.example.com/', 'app.example.com'],
  ['  HTTPS://App.Example.com/Path?Q=1#Top ', 'https://app.example.com/Path?Q=1#Top', 'app.example.com'],
  ['example.com?tab=1', 'https://example.com?tab=1', 'example.com'],
  ['localhost:3000', 'http://localhost:3000/', 'localhost:3000'],
  ['https://localhost', 'https://localhost/', 'localhost'],
  ['127.0.0.1:8080/app', 'http://127.0.0.1:8080/app', '127.0.0.1:8080'],
  ['[::1]:5173', 'http://[::1]:5173/', '[::1]:5173'],
  ['shop.localhost', 'http://shop.localhost/', 'shop.localhost'],
  ['a.shop.localhost', 'https://a.shop.localhost/', 'a.shop.localhost'],
  [`a.io/${'x'.repeat(295)}`, `https://a.io/${'x'.repeat(295)}`, 'a.io'],
])('%s opens %s', (typed, url, host) => {
  expect(parseProductAddress(typed)).toEqual({ ok: true, value: { url, host } })
})

const NO_ADDRESS = 'That is not a web address.'

// The sentence depends on which check comes first, so these rows also fix the order of the checks.
// Ports 0 and 65536 lie just outside the range.
test.each([
  [undefined, "Type the product's web address."],
  [`a.io/${'x'.repeat(296)}`, 'The web address is over 300 characters.'],
  ['example.com/a b', 'A web address has no spaces in it.'],
  ['ftp://example.com', 'The web address has to start with https://.'],
  [
    'noa@example.com',
    'The web address has a name or a password in it. Put the demo sign-in in the form under it.',
  ],
  ['https://', NO_ADDRESS],
  ['intranet', NO_ADDRESS],
  ['-a.example.com', NO_ADDRESS],
  ['example.com:0', NO_ADDRESS],
  ['example.com:65536', NO_ADDRESS],
  [
    'http://example.com',
    'The web address has to start with https://, so that the demo sign-in is not sent in the clear.',
  ],
  [
    'http://a.shop.localhost',
    'The web address has to start with https://, so that the demo sign-in is not sent in the clear.',
  ],
])('%s is refused', (typed, problem) => {
  expect(parseProductAddress(typed)).toEqual({ ok: false, problems: [problem] })
})
