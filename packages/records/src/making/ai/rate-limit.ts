const RATE_LIMIT = /rate[ _-]?limit|too many requests/i

/** The status, not an amount or a part of a number. */
const STATUS_429 = /(?:^\s*|\b(?:status|code|error|http|answered)[\s:=]*|[([]\s*)429(?!\w|\.\d)/i

/** Whether a tool's own words say that it is asked too often. */
export function isRateLimit(text: string): boolean {
  return RATE_LIMIT.test(text) || STATUS_429.test(text)
}
