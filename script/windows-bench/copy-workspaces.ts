/**
 * Makes installed packages of plain JavaScript out of a checkout's workspaces. npm puts links to them into node_modules;
 * Wine follows those without saying so, and there Node.js strips no types.
 *   copy-workspaces.ts FOLDER
 */
import { cpSync, globSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { stripTypeScriptTypes } from 'node:module'
import { basename } from 'node:path'

process.chdir(process.argv[2] ?? '.')
// The design system reads its tokens by a path from its folder.
cpSync('design', 'node_modules/design', { recursive: true })
for (const folder of [...globSync('packages/*'), 'apps/online-service']) copyWorkspace(folder)

function copyWorkspace(folder: string): void {
  const copy = `node_modules/@vellora/${basename(folder)}`
  rmSync(copy, { recursive: true, force: true })
  cpSync(`${folder}/src`, `${copy}/src`, {
    recursive: true,
    filter(from, to) {
      if (!from.endsWith('.ts')) return true
      if (from.endsWith('.test.ts')) return false
      writeFileSync(to.replace(/ts$/, 'js'), javaScriptOf(from))
      // Some modules also read a neighbour's source.
      return true
    },
  })
  const facts = JSON.parse(readFileSync(`${folder}/package.json`, 'utf8'))
  const exports = { './*.ts': './src/*.js', './*': './src/*' }
  writeFileSync(`${copy}/package.json`, JSON.stringify({ ...facts, exports }))
}

function javaScriptOf(file: string): string {
  const code = stripTypeScriptTypes(readFileSync(file, 'utf8'))
  return code.replace(/((?:from|import)\s*\(?\s*['"]\.[^'"\n]*)\.ts(['"])/g, '$1.js$2')
}
