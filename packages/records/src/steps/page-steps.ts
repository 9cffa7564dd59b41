import { fieldsOf, isNotBlank, jsonText, type ReadResult, unreadable } from '../core/parsed.ts'
import type { WrittenStep } from '../recipes/step-settings.ts'

export const SHOP_PAGE_ACTION = 'shop_page'
export const WEB_PAGE_ACTION = 'web_page'
/** What a Web page step writes in its own folder. */
export const WEB_PAGE_FILE = 'page.txt'

const WEB_ADDRESS =
  /^https?:\/\/(?:[^@/?#\s]+@)?([a-z0-9.-]+\.[a-z]{2,}|localhost|\d{1,3}(?:\.\d{1,3}){3})(?::\d+)?(?:[/?#]\S*)?$/i

type PageStep = { readonly address: string }

export function parseShopPageStep(step: WrittenStep): ReadResult<PageStep> {
  return readPageStep(step, {
    missing: "has no address: the web address of the shop's page of the product.",
    reads: "reads files, and it reads only the shop's page.",
  })
}

export function parseWebPageStep(step: WrittenStep): ReadResult<PageStep> {
  return readPageStep(step, {
    missing: 'has no address: the web address of the page the Member linked.',
    reads: 'reads files, and it reads only the page.',
  })
}

/** A web address as written, with its host in lower case. Whether the host is public is seen when it is opened. */
export function webAddress(text: string): { readonly address: string; readonly host: string } | undefined {
  const host = WEB_ADDRESS.exec(text)?.[1]
  return host === undefined ? undefined : { address: text, host: host.toLowerCase() }
}

function readPageStep(
  { settings, reads = [] }: WrittenStep,
  problems: { readonly missing: string; readonly reads: string },
): ReadResult<PageStep> {
  const { address: written } = fieldsOf(settings)
  if (!isNotBlank(written)) return unreadable(problems.missing)
  const address = written.trim()
  if (!webAddress(address)) {
    return unreadable(`has the address ${jsonText(written)}, which is not a web page (https).`)
  }
  return reads.length > 0 ? unreadable(problems.reads) : { ok: true, value: { address } }
}
