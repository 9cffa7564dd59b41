import { mkdir, readdir } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { ffmpeg, mediaFolder } from '../../runner/fixtures/test-media.ts'
import type { PageToLookAt } from './film-look.ts'
import { filmStep, scriptedAi } from './fixtures/test-film.ts'
import { launchFilmSelfCheckNotRun, launchFilmSelfCheckStep } from './launch-film-self-check-step.ts'

const STEP = filmStep('self_check')
const PASS = { verdict: 'pass', fixes: [] }
const SCREEN = 'screens/pictures/01.png'

const edit = (find: string, replace: string) => ({ edits: [{ find, replace }] })
const points = (count: number) => ({
  verdict: 'fix',
  fixes: Array.from({ length: count }, () => ({ seconds: 3, problem: 'Too pale.', fix: 'Darken it.' })),
})

async function postWith(
  page: object,
  { file = SCREEN, typed = [] }: { file?: string; typed?: object[] } = {},
) {
  const post = await mediaFolder()
  await post.write('build/page.json', page)
  await post.write('screens/screens.json', {
    source: 'uploaded',
    pictures: [{ file, width: 1920, height: 1080 }],
  })
  await post.write('plan/plan.json', { bpm: 120, bars: 30, sound: { typed } })
  return post
}

/** Finds one fault for each "!" of the page. */
async function countingLook({ html, folder }: PageToLookAt) {
  await mkdir(folder)
  const findings = [...html.matchAll(/!/g)].map(() => ({
    rule: 'page' as const,
    problem: 'Loud.',
    fix: 'Hush.',
  }))
  return {
    findings,
    frames: [{ file: '1.jpg', label: 'start', seconds: 0 }],
    sheets: [],
    marksMissing: [],
    report: '',
  }
}

function checkWith(...answers: readonly unknown[]) {
  return launchFilmSelfCheckStep({ ...scriptedAi(...answers), account: 'claude', look: countingLook })
}

test('a fix that makes the page worse is dropped, and the next starts from the best page', async () => {
  const post = await postWith({ html: 'a!', seconds: 60 })
  await post.run(checkWith(PASS, edit('a', 'b!'), PASS, edit('a!', 'c'), PASS), STEP)

  expect(await post.json('self_check/page.json')).toEqual({ html: 'c', seconds: 60, checked: true })
  expect(await post.json('self_check/report.json')).toMatchObject({ passed: true, fixed: 2, looks: 3 })
  expect(await post.json('self_check/rounds.json')).toMatchObject({
    looks: [{ kept: true }, { kept: false }, { kept: true }],
  })
})

test("the AI's last points become notes, but a measured fault that stays stops the Post", async () => {
  const post = await postWith({ html: 'a' })
  await post.run(checkWith(points(3), edit('a', 'b'), points(3), edit('b', 'c'), points(2)), STEP)
  expect((await post.json('self_check/report.json')).notes).toHaveLength(2)

  await post.write('build/page.json', { html: 'a!' })
  await expect(post.run(checkWith(PASS, edit('a', 'b'), PASS, edit('b', '!'), PASS), STEP)).rejects.toThrow(
    'one thing still wrong after 2 fixes',
  )
  expect(await post.json('self_check/best-page.json')).toEqual({ html: 'b!', look: 2 })
  expect(await readdir(post.path('self_check'))).toEqual(['best-page.json', 'frames', 'rounds.json'])
})

test.each(['../outside.png', '/etc/passwd', 'C:/a.png', 'screens\\..\\..\\a.png'])(
  'a screen at %s is not shown to the page',
  async file => {
    const post = await postWith({ html: 'a' }, { file })
    await expect(post.run(checkWith(PASS), STEP)).rejects.toThrow('a path that is not inside the Post')
  },
)

test('without a self-check the page goes on as it was built', async () => {
  const post = await postWith({ html: 'a!' })
  await post.run(launchFilmSelfCheckNotRun(), STEP)
  expect(await post.json('self_check/page.json')).toEqual({ html: 'a!' })
  expect(await post.json('self_check/report.json')).toMatchObject({ ran: false })
})

const FAULTY_PAGE = `<html><head><script src="https://unpkg.com/gsap@3/dist/gsap.min.js"></script></head>
<body style="margin: 0"><div data-duration="4" style="position: relative; width: 1920px; height: 1080px; font-size: 60px">
<style>div div { position: absolute }</style>
<div data-backdrop style="inset: 0; background: white"></div>
<div id="cover" style="inset: 0; background: black; opacity: 0"></div>
<div id="edge" data-film="text" style="left: 10px; top: 100px">At the edge</div>
<div id="cut" data-film="text" style="left: 300px; top: 300px; width: 90px; overflow: hidden; white-space: nowrap">Cut off</div>
<div id="over" style="left: 900px; top: 520px">Lorem</div>
<div id="one" data-handoff="card" style="left: 200px; top: 800px">A</div>
<div id="two" data-handoff="card" style="left: 205px; top: 800px; opacity: 0">A</div>
</div><script>
const main = gsap.timeline({ paused: true })
main.set('#one', { opacity: 0 }, 1).set('#two', { opacity: 1 }, 1).set('#cover', { opacity: 1 }, 2.5).set({}, {}, 4)
window.__timelines = { main }
</script></body></html>`

test('the browser measures what is wrong with a page, and the fix is told of each', async () => {
  const film = { shots: [{ id: 'hidden', screen: SCREEN, from: 2.6, to: 4 }] }
  const post = await postWith({ html: FAULTY_PAGE, film }, { typed: [{ text: 'Fresh bread', start: 0.2 }] })
  await post.make(SCREEN, 'testsrc2=size=1920x1080')
  const { ai, asked } = scriptedAi(PASS, 'no edits')

  // Of an earlier try's fix, which is no answer to what is asked first.
  const refused = { writes: STEP.writes, problems: ['No edits.'] }
  const check = launchFilmSelfCheckStep({ ai, account: 'codex', ffmpeg })
  await expect(post.run(check, STEP, { refused })).rejects.toThrow('has no edits in it')
  expect(asked[0]?.context.refused).toBeUndefined()

  const [{ found }] = (await post.json('self_check/rounds.json')).looks
  const rules = new Set(found.map(({ rule }: { rule: string }) => rule))
  expect([...rules].sort().join(' ')).toBe('blank clipped duration hand-off overlap safe screen words')
  expect(asked[0]?.step.prompt).toContain('You cannot be shown pictures.')
  expect(asked[1]?.step.prompt).toContain('div#one is swapped for div#two')
  expect(asked[1]?.context.inputs).toEqual([post.path('self_check/building/page-1.json')])
})
