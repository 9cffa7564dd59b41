/*
 * Hands all compositions to the page as soon as it loads.
 */
import { COMPOSITIONS } from './all-compositions.ts'
import { showCompositions } from './composition-page.ts'

showCompositions(COMPOSITIONS)
