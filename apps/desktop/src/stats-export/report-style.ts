/*
 * Reads the page's style sheet once, at import, which throws if it is missing.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

export const FIGURE_ACCENTS = ['#2a78d6', '#eb6834', '#1baf7a', '#eda100'] as const

export const REPORT_PAGE_STYLE = readFileSync(join(import.meta.dirname, 'report-page.css'), 'utf8')
