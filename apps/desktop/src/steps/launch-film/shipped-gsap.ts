import { copyFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { basename, dirname, join } from 'node:path'
import { isFile } from '../../files/is-file.ts'

/** The public copies of GSAP, which are all that a page may load from the network. */
const GSAP = [
  /^https:\/\/cdn\.jsdelivr\.net\/npm\/gsap(@[^/]+)?\//,
  /^https:\/\/unpkg\.com\/gsap(@[^/]+)?\//,
  /^https:\/\/cdnjs\.cloudflare\.com\/ajax\/libs\/gsap\//,
]
const SCRIPT_NAME = /\/(\w+(?:\.min)?\.js)$/
/** Without a limit, a page full of addresses would take ever longer. */
const SCRIPT_ADDRESS = /https:\/\/[^\s"'<>]{1,300}\.js\b/g

export function isGsapAddress(address: string): boolean {
  return GSAP.some(pattern => pattern.test(address))
}

/** Our own copy of a GSAP script. With it a film is checked and drawn by the same code, also offline. */
export function shippedGsap(address: string): string | undefined {
  const name = isGsapAddress(address) ? SCRIPT_NAME.exec(address)?.[1] : undefined
  const file = name && join(dirname(createRequire(import.meta.url).resolve('gsap/dist/gsap.min.js')), name)
  return file && isFile(file) ? file : undefined
}

/** Copies the GSAP scripts that a page loads into its project, and returns the page that loads them from there. */
export async function withShippedGsap(html: string, project: string): Promise<string> {
  const files = new Set<string>()
  const local = html.replace(SCRIPT_ADDRESS, address => {
    const file = shippedGsap(address)
    if (file) files.add(file)
    return file ? basename(file) : address
  })
  for (const file of files) await copyFile(file, join(project, basename(file)))
  return local
}
