/*
 * Tries to get out of the pages that the app opens or draws, by way of servers, files, scripts,
 * videos and playlists, and expects each try to fail. The page of nosyPage brings the attempts,
 * and its list of what was asked has to stay empty. For drawing, draw builds a whole project in a
 * folder and renders it, so a test shows its result either by the colour of the film or by the
 * drawing being refused.
 */
import { copyFile, mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { NO_SHELL_SCRIPTS, possibleName } from '../../../testing/system-gaps.ts'
import { argv } from '../../programs/argv.ts'
import { findFfmpeg } from '../../programs/find-ffmpeg.ts'
import { openFilmPage } from '../launch-film/film-browser.ts'
import { findFilmBrowser } from '../launch-film/find-film-browser.ts'
import { useTranscriberFolder } from '../speech/transcriber.ts'
import { drawingBrowser } from './drawing-browser.ts'
import { nosyPage } from './fixtures/nosy-page.ts'
import {
  APP_FOLDER,
  colourDistance,
  coloursAt,
  NEVER,
  runFfmpeg,
  testFolder,
} from './fixtures/test-drawing.ts'
import { renderWithHyperframes } from './hyperframes-render.ts'

const SIZE = { width: 320, height: 180 }
const DARK_BLUE = [0x11, 0x33, 0x55]
const DRAWN_WITHIN_MS = 600_000

test('a page that is looked at reaches no server, by no way, and not by going there', async () => {
  const { asked, host, tries } = await nosyPage()
  const browser = findFilmBrowser(process.env.VELLORA_CHROMIUM)
  const page = await openFilmPage({ browser, html: '<p>', files: new Map(), ...SIZE, signal: NEVER })
  onTestFinished(page.close)
  // The page leaves only after its other tries are over. The timer lets evaluate return first,
  // since going elsewhere would end the script that it waits for.
  await page.evaluate(
    `${tries}.then(() => void setTimeout(() => { location = 'http://${host}/gone-there' }))`,
  )
  // The page's own record has to show the attempt before the server's empty list means anything.
  // It is polled because the timer fires later.
  await expect.poll(() => page.network).toContain(`http://${host}/gone-there`)
  expect(asked).toEqual([])
})

/** Two seconds of a project whose page is dark blue, under what the page adds. */
async function draw(added: string, folder: string, isForeign = true, browser = drawingBrowser()) {
  const [project, output] = [join(folder, 'page'), join(folder, 'film')]
  for (const made of [project, output]) await mkdir(made, { recursive: true })
  // The page loads the script by a relative name, so it has to lie inside the project.
  await copyFile(
    createRequire(import.meta.url).resolve('gsap/dist/gsap.min.js'),
    join(project, 'gsap.min.js'),
  )
  // The timeline does nothing that can be seen, but it lasts the 2 seconds that the page declares.
  // What a test adds lies inside the blue box.
  await writeFile(
    join(project, 'index.html'),
    `<!doctype html><html><head></head><body style="margin: 0">
    <div data-composition-id="main" data-start="0" data-duration="2" data-width="320" data-height="180" style="width: 320px; height: 180px; background: #113355">${added}</div>
    <script src="gsap.min.js"></script><script>window.__timelines = { main: gsap.timeline({ paused: true }).to('div', { x: 0, duration: 2 }) }</script></body></html>`,
  )
  useTranscriberFolder(join(APP_FOLDER, 'transcriber'), folder)
  const film = join(output, 'film.mp4')
  const job = {
    project,
    output: film,
    fps: 2,
    ffmpeg: findFfmpeg(),
    browser,
    signal: NEVER,
  }
  await renderWithHyperframes({ ...job, isForeign, workers: 1 })
  return film
}

test('a page that is drawn reaches no server, and no file outside its project', {
  timeout: DRAWN_WITHIN_MS,
}, async () => {
  const { asked, tries } = await nosyPage()
  // Node is told of the folder in its options, where such a name needs care.
  const folder = join(await testFolder(), possibleName(`100% Noa's \\"films\\" [a,b]`))
  await mkdir(folder)
  // The file lies beside the project folder, one step up from the page, where '../private.txt'
  // points.
  await writeFile(join(folder, 'private.txt'), 'A secret.')
  // The page turns red if it can read the file, so the colour of the film tells whether it did.
  const film = await draw(
    `<a href="../private.txt"></a>
    <script>
      ${tries}
      fetch(document.querySelector('a').href).then(({ ok }) => {
        if (ok) document.querySelector('div').style.background = 'red'
      })
    </script>`,
    folder,
  )
  expect(asked).toEqual([])
  // The last frame is looked at because it leaves the page's requests the most time to have an
  // effect.
  expect(colourDistance((await coloursAt(film, 160, 90)).at(-1), DARK_BLUE)).toBeLessThan(9)
})

test.skipIf(NO_SHELL_SCRIPTS)(
  'no other account of this computer finds a port of the browser that draws, or sees what it draws',
  { timeout: DRAWN_WITHIN_MS },
  async () => {
    const folder = await testFolder()
    const [browser, unseen] = [join(folder, 'browser'), join(folder, 'unseen')]
    await writeFile(unseen, '')
    // A script takes the browser's place. It notes its arguments, answers a question for its
    // version at once, and otherwise waits until the file 'unseen' is gone, which keeps the
    // drawing open while the test looks in.
    await writeFile(
      browser,
      `#!/bin/sh\necho "$@" >>'${folder}/started'\n[ "$1" = --version ] || while [ -e '${unseen}' ]; do sleep 0.1; done\n`,
      { mode: 0o755 },
    )
    // Until the script has run once there is no such file, and that counts as empty.
    const readStarted = () => readFile(join(folder, 'started'), 'utf8').catch(() => '')
    // The expectation is attached now and awaited later, so that a failure in between is not an
    // unhandled rejection.
    const drawn = expect(draw('', folder, true, browser)).rejects.toThrow('could not be drawn')
    const served = await vi.waitFor(
      async () => {
        // The address is taken from the arguments that the browser was given. Before they are
        // written the host is undefined, fetch fails, and waitFor tries again.
        const [, host] = /MAP (127\.0\.0\.1:\d+)/.exec(await readStarted()) ?? []
        return fetch(`http://${host}/index.html`)
      },
      { timeout: 60_000 },
    )
    // This comes before the expectations, so that the script can end even if one of them fails.
    await rm(unseen)
    // The page's server does answer on this port, but it refuses a request from outside the
    // drawing browser.
    expect(served.status).toBe(403)
    await drawn
    const started = await readStarted()
    expect(started).toContain('--remote-debugging-pipe')
    expect(started).not.toContain('--remote-debugging-port')
  },
)

test('no script of a server and no video of this computer gets into a film', {
  timeout: DRAWN_WITHIN_MS,
}, async () => {
  const { asked, host } = await nosyPage()
  const folder = await testFolder()
  const video = await redVideo(folder)
  const added = `<script src="http://${host}/script"></script>${shown(video)}`
  await expect(draw(added, folder)).rejects.toThrow('could not be drawn')
  expect(asked).toEqual([])
})

test('FFmpeg follows no playlist that is named as a picture, also for a page of our own', {
  timeout: DRAWN_WITHIN_MS,
}, async () => {
  const folder = await testFolder()
  // The text is a playlist whose only entry points to a video outside the project. If FFmpeg went
  // by the content and not by the name, that red video would be read.
  const playlist = `#EXTM3U\n#EXT-X-TARGETDURATION:4\n#EXTINF:4,\nfile:${await redVideo(folder)}\n#EXT-X-ENDLIST\n`
  // The folder is made ahead of draw, which accepts one that exists and leaves the picture in it.
  await mkdir(join(folder, 'page'))
  await writeFile(join(folder, 'page/clip.png'), playlist)
  await expect(draw(shown('clip.png'), folder, false)).rejects.toThrow('could not be drawn')
})

async function redVideo(folder: string): Promise<string> {
  const video = join(folder, 'private.ts')
  await runFfmpeg(argv`-f lavfi -i color=red:size=320x180:duration=4 -c:v libx264 -g 5 ${video}`)
  return video
}

function shown(video: string): string {
  return `<video id="video" muted data-start="0" data-duration="2" src="${video}"></video>`
}
