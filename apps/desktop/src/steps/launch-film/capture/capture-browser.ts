/*
 * Starts a headless browser, gives it one page behind a proxy made for it, and takes that page to
 * a product's address. `openProduct` opens the proxy first, then the browser, then the page, and
 * closes them again on a failure or an abort. `openAddress` works on what it returned, and sorts
 * failures into permanent ones and a `SiteAway`. A page that opened is then given time to settle.
 */
import { asSentence, type Sentence, sentence, sentences } from '@vellora/records/core/sentence.ts'
import { LAUNCH_FILM_CAPTURE } from '@vellora/records/launch-film/launch-film-capture.ts'
import type { ProductAddress } from '@vellora/records/launch-film/product-address.ts'
import type { Browser, CDPSession, LaunchOptions, Page } from 'playwright-core'
import { PermanentStepFailure } from '../../../base/permanent-step-failure.ts'
import { isFile } from '../../../files/is-file.ts'
import { hasSandbox } from '../../../programs/browser-sandbox.ts'
import { PROXIED_CALLS } from '../../../programs/closed-network.ts'
import { installedBrowser } from '../../drawing/video-code.ts'
import { filmBrowserIfAny } from '../find-film-browser.ts'
import { browserReason, type Clean, SiteAway } from './capture-problem.ts'
import { type ProductNetwork, productNetwork } from './own-network.ts'
import { type ProductWays, signInRemover } from './product-ways.ts'

/** For each fill, click, key press, scroll and snapshot. */
export const ACTION_MS = 10_000

const LAUNCH_TIMEOUT_MS = 30_000
const LOAD_MS = 30_000
const IDLE_MS = 2000
/**
 * Without the first flag, colours would follow the colour profile of the computer's screen.
 */
const ARGUMENTS = ['--force-color-profile=srgb', '--font-render-hinting=none', ...PROXIED_CALLS]

/** Network failures that another try cannot mend. */
const REFUSED_FOR_GOOD = [
  [/^ENOTFOUND$/, 'no such address is known on the internet'],
  [/ERR_CERT|ERR_SSL/, 'its security certificate is not accepted'],
  [/ERR_UNSAFE_PORT/, 'the browser does not open that port'],
] as const

/** The one page of a browser of its own. Whoever opened it closes it. */
export type OpenProduct = {
  readonly page: Page
  readonly protocol: CDPSession
  readonly clean: Clean
  /** Why the last try to reach a host failed. */
  readonly failureOf: ProductNetwork['failureOf']
  /** Fails when the product led on to a page of this computer's own network. */
  readonly checkSeen: () => void
  /**
   * May be called again: later calls wait for the same closing of the browser.
   */
  readonly close: () => Promise<void>
}

/**
 * Tries the ways in order and returns the first browser that starts. The error of a failed try is
 * dropped, and each launch has up to 30 seconds, so several that hang add up.
 */
export async function launchCaptureBrowser(given?: string): Promise<Browser> {
  const { chromium } = await import('playwright-core')
  for (const way of browserWays(given)) {
    const browser = await chromium
      .launch({
        ...way,
        headless: true,
        args: ARGUMENTS,
        timeout: LAUNCH_TIMEOUT_MS,
        chromiumSandbox: await hasSandbox(way.executablePath),
        // The making process ends by its own rules, and the browser with its pipe.
        handleSIGHUP: false,
        handleSIGINT: false,
        handleSIGTERM: false,
      })
      .catch(() => undefined)
    if (browser) return browser
  }
  throw new PermanentStepFailure(
    'Vellora could not start a browser to go through the product with. Install Google Chrome or Microsoft Edge on this computer, or install Vellora again, and make the Post again.',
  )
}

const { width: FRAME_WIDTH, height: FRAME_HEIGHT, scale: SCALE, zoom: ZOOM } = LAUNCH_FILM_CAPTURE
/** The browser's window, in CSS pixels. */
export const PAGE_SIZE = { width: FRAME_WIDTH / ZOOM, height: FRAME_HEIGHT / ZOOM }

export async function openProduct({
  browser: given,
  signIn,
  ownHosts,
  signal,
}: ProductWays): Promise<OpenProduct> {
  // The context needs the proxy's address, so the network comes before the browser. `close` does
  // not exist yet while the browser starts, which is why a failed launch closes the network here.
  const network = await productNetwork(ownHosts)
  const browser = await launchCaptureBrowser(given).catch((error: unknown) => {
    network.close()
    throw error
  })
  let closing: Promise<void> | undefined
  function close() {
    signal.removeEventListener('abort', close)
    network.close()
    // An abort and the caller can both close; `??=` starts the browser's closing once and hands
    // both the same promise.
    closing ??= browser.close().catch(() => {})
    return closing
  }
  signal.addEventListener('abort', close)
  try {
    // An abort during the launch came before the listener was added, and the listener does not
    // hear it afterwards. This throws for it, and the `catch` below closes the browser.
    signal.throwIfAborted()
    // The zoom cancels out in the size of the pictures: a frame 1920 wide with zoom 1.5 and scale
    // 2 would be a window of 1280 CSS pixels at factor 3, so 3840 pixels, which is 1920 * 2.
    const context = await browser.newContext({
      viewport: PAGE_SIZE,
      deviceScaleFactor: SCALE * ZOOM,
      serviceWorkers: 'block',
      acceptDownloads: false,
      proxy: { server: network.proxy },
    })
    context.setDefaultTimeout(ACTION_MS)
    const page = await context.newPage()
    const checkSeen = network.watch(page)
    // Added after `newPage`, or it would close the product's own page too. Windows that the
    // product opens later are closed at once.
    context.on('page', other => void other.close().catch(() => {}))
    // An open dialog blocks the page, and Playwright leaves it to the listener once there is one.
    context.on('dialog', dialog => void dialog.dismiss().catch(() => {}))
    const protocol = await context.newCDPSession(page)
    return { page, protocol, clean: signInRemover(signIn), failureOf: network.failureOf, checkSeen, close }
  } catch (error) {
    // Awaited, so that the browser has closed before the caller learns of the failure.
    await close()
    throw error
  }
}

/** `prefix` begins each of its sentences. */
export async function openAddress(
  { page, clean, failureOf }: OpenProduct,
  { url, host }: ProductAddress,
  prefix?: Sentence,
): Promise<void> {
  const after = (said: Sentence) => (prefix ? sentences(prefix, said) : said)
  // Going to an address that differs only after "#" would not load the page anew.
  if (url.includes('#')) await page.goto('about:blank')
  // `goto` fails only when no page came; an answer such as 404 or 500 is no failure to it, and is
  // judged by its status below.
  const answer = await page.goto(url, { waitUntil: 'load', timeout: LOAD_MS }).catch((error: unknown) => {
    // The address at the end is cut off, since the sentence already names the host.
    const said = browserReason(error, clean).replace(/ at https?:\/\/\S+$/, '')
    // Behind the proxy the browser knows only a SOCKS error, so the network's own reason for the
    // host is preferred. The pattern for `ENOTFOUND` matches only when that is the whole reason.
    const reason = (said.includes('ERR_SOCKS') && failureOf(host)) || said
    const plain = REFUSED_FOR_GOOD.find(([code]) => code.test(reason))?.[1]
    const notOpened = sentence("Vellora's browser could not open {host}", { host })
    throw plain
      ? new PermanentStepFailure(
          after(
            sentence('{notOpened}: {plain}. Check the web address on the Screens step.', {
              notOpened,
              plain: asSentence(plain),
            }),
          ),
        )
      : new SiteAway(after(sentence('{notOpened} ({reason}).', { notOpened, reason })))
  })
  // Without an answer there is no status to judge, and the page is taken as opened.
  const status = answer?.status() ?? 200
  if (status === 404 || status === 410) {
    throw new PermanentStepFailure(
      after(
        sentence(
          '{host} answered "not found" ({status}): there is no page at the web address. Check it on the Screens step.',
          { host, status },
        ),
      ),
    )
  }
  // Other statuses, such as 403, pass both checks, and the page that came with them is used.
  if (status === 429 || status >= 500) {
    throw new SiteAway(
      after(sentence('{host} answered with an error ({status}) instead of the page.', { host, status })),
    )
  }
  await settle(page)
}

/** A page that never stops loading is taken as it is. */
export async function settle(page: Page): Promise<void> {
  // Both waits end quietly at their limits, so a page that keeps calling its server costs two
  // seconds after its load and no failure.
  await page.waitForLoadState('load', { timeout: LOAD_MS }).catch(() => {})
  await page.waitForLoadState('networkidle', { timeout: IDLE_MS }).catch(() => {})
}

/** The last is for a computer whose only browser is a plain Chromium. */
function browserWays(given?: string): readonly LaunchOptions[] {
  // The set drops a path that is named twice, so a browser that failed is not tried again under
  // the same path, and it keeps `given` first.
  const named = new Set([given, installedBrowser(), process.env.VELLORA_CHROMIUM])
  const programs = (files: readonly (string | undefined)[]) =>
    files.flatMap(file => (file && isFile(file) ? [{ executablePath: file }] : []))
  return [
    ...programs([...named]),
    { channel: 'chrome' },
    { channel: 'msedge' },
    ...programs([filmBrowserIfAny()]),
  ]
}
