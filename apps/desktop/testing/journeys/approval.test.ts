import { channels } from '@vellora/online-service/domain/channels.ts'
import { postChannels, posts, postVersions } from '@vellora/online-service/domain/posts/posts.ts'
import { platformName } from '@vellora/records/channels/channel.ts'
import { HOUR_MS, MINUTE_MS } from '@vellora/records/core/calendar-days.ts'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { launchVellora } from './journey.ts'

test('of two people at one Post, each approves what is on the screen and posts it where they were told', async () => {
  const noa = await launchVellora({ as: 'noa' })
  const amir = await launchVellora({ as: 'amir', service: noa.service })
  const { store } = noa.service.inside()
  const [seenByNoa, seenByAmir] = [sheetOf(noa.page), sheetOf(amir.page)]

  const remade = store.find(postVersions, { number: 2 })?.postId
  await Promise.all([openPost(noa.page, remade), openPost(amir.page, remade)])
  const latest = await seenByNoa.caption.inputValue()
  await seenByAmir.caption.fill('Mine')
  await seenByAmir.sheet.getByRole('button', { name: /^v1 First version/ }).click()
  await seenByAmir.sheet.getByText("You're looking at v1. The latest Version is v2.").waitFor()
  const onLatest = seenByAmir.sheet.getByRole('button', { name: /^(Approve|Redo|Start from|Post now)/ })
  expect(await onLatest.count()).toBe(0)
  await seenByAmir.press('Close')
  const leaving = amir.page.getByRole('dialog', { name: 'Save your changes?' })
  expect(await leaving.getByRole('button', { name: 'Save & Approve' }).isDisabled()).toBe(true)
  await leaving.getByRole('button', { name: 'Keep editing' }).click()
  await seenByAmir.press('Discard changes')

  await seenByNoa.press('Approve')
  await noa.page.getByText(/^Approved "Words to share".* on 2 Channels/).waitFor()
  await seenByAmir.sheet.getByRole('button', { name: 'Pull from schedule' }).waitFor()
  expect(await onLatest.count()).toBe(0)
  await seenByAmir.press('Show v2')
  await onLatest.waitFor()
  expect(await seenByAmir.caption.inputValue()).toBe(latest)

  await pullBack(noa.page)
  await seenByAmir.caption.fill('Mine')
  await seenByNoa.caption.fill('Hers')
  await seenByNoa.press('Save & Approve')
  await seenByNoa.sheet.getByRole('button', { name: 'Pull from schedule' }).waitFor()
  await pullBack(noa.page)
  await seenByAmir.press('Approve')
  await seenByAmir.sheet.getByText('What you wrote was not saved. Mine').waitFor()
  expect(await seenByAmir.caption.inputValue()).toBe('Hers')
  await pullBack(amir.page)
  await seenByAmir.press('Use it instead')
  await seenByAmir.press('Save & Approve')
  await expect.poll(() => seenByNoa.caption.inputValue()).toBe('Mine')
  await Promise.all([seenByNoa.press('Close'), seenByAmir.press('Close')])
  // The approved Post's card is gone: the keyboard goes on at the next one.
  await noa.page.locator('.gcard .gopen:focus').waitFor()

  const withStories = store
    .list(posts, { state: 'needs_approval' }, 'slotAt')
    .find(({ id }) => store.count(postChannels, { postId: id, story: true }) > 0)
  await Promise.all([openPost(noa.page, withStories?.id), openPost(amir.page, withStories?.id)])
  await seenByAmir.press('Approve and post now')
  const question = amir.page.getByRole('dialog', { name: 'Approve and post now?' })
  await question.getByText(/^Its Slot stays empty then: /).waitFor()
  const told = await question.getByRole('listitem').allInnerTexts()
  await question.getByRole('button', { name: 'Approve and post now' }).click()
  await amir.page.getByText(/^It goes out on .*Instagram Story and Facebook Story\.$/).waitFor()
  await noa.service.passTime(60_000)
  const wentOutTo = () =>
    store.list(postChannels, { postId: withStories?.id, state: 'published' }).flatMap(place => {
      const channel = store.find(channels, { id: place.channelId })
      return channel
        ? `${platformName(channel.platform)}${place.story ? ' Story' : ''} · ${channel.name}`
        : []
    })
  await expect.poll(() => wentOutTo().toSorted()).toEqual(told.toSorted())
  await expect.poll(() => seenByNoa.sheet.getByText(/^Published \d/).count()).toBe(told.length)
  expect(told).toHaveLength(5)
})

test('a press meant for what a colleague has just changed approves nothing', async () => {
  const { page, service } = await launchVellora({ as: 'noa' })
  const { store, live } = service.inside()
  const { sheet, caption, press } = sheetOf(page)
  const post = store.find(posts, { id: store.find(postVersions, { number: 2 })?.postId ?? '' })
  const rewrite = (instagram: string) => {
    store.change(postVersions, { postId: post?.id, number: 2 }, { editedCaptions: { instagram } })
    live.changed(post?.pageId ?? '', 'posts')
  }
  await openPost(page, post?.id)
  // A button that has just come takes no press yet.
  await sheet.getByRole('button', { name: 'Approve', exact: true, disabled: false }).waitFor()
  await caption.evaluate(pressOnceItReads, 'Just changed')
  rewrite('Just changed')
  await page.getByText(/^Someone changed this Post while you were looking/).waitFor()

  // The question on closing covers what changes under it.
  await caption.fill('Mine')
  await press('Close')
  const leaving = page.getByRole('dialog', { name: 'Save your changes?' })
  await leaving.waitFor()
  rewrite('Changed again')
  await expect.poll(() => caption.inputValue()).toBe('Changed again')
  await leaving.getByRole('button', { name: 'Save & Approve' }).click()
  await sheet.getByText('What you wrote was not saved. Mine').waitFor()
  const state = () => store.find(posts, { id: post?.id })?.state
  expect(state()).toBe('needs_approval')

  // This computer's clock is slow. Once told that the Post's time has come, the person may press all the same.
  const publishAt = new Date(service.inside().now() + 10 * MINUTE_MS).toISOString()
  store.change(posts, { id: post?.id }, { publishAt })
  service.passTime(HOUR_MS)
  live.changed(post?.pageId ?? '', 'posts')
  await sheet.getByText(/in \d+ min/).waitFor()
  // As long as it takes to read what has just come.
  const pressHavingRead = () => page.waitForTimeout(1500).then(() => press('Approve'))
  await pressHavingRead()
  await page.getByText(/^This Post's time came while you were looking/).waitFor()
  expect(state()).toBe('needs_approval')
  await pressHavingRead()
  await expect.poll(state).not.toBe('needs_approval')
})

/**
 * In the page, since the person's press comes before anybody could have read the new words. It looks on by itself there: on
 * a busy computer, a call from here could arrive after they count as seen.
 */
function pressOnceItReads(caption: SVGElement | HTMLElement, words: string) {
  const looking = setInterval(() => {
    if (!(caption instanceof HTMLTextAreaElement) || caption.value !== words) return
    clearInterval(looking)
    const buttons = [...document.querySelectorAll<HTMLElement>('.ps-sheet button')]
    buttons.find(button => button.textContent.trim() === 'Approve')?.click()
  })
}

async function pullBack(page: Page): Promise<void> {
  await sheetOf(page).press('Pull from schedule')
  const question = page.getByRole('dialog', { name: 'Pull this Post from the schedule?' })
  await question.getByRole('button', { name: 'Pull from schedule' }).click()
}

function sheetOf(page: Page) {
  const sheet = page.locator('.ps-sheet')
  return {
    sheet,
    caption: sheet.getByRole('textbox', { name: 'Instagram caption' }),
    press: (name: string) => sheet.getByRole('button', { name, exact: true }).click(),
  }
}

async function openPost(page: Page, id: string | undefined): Promise<void> {
  await page.locator(`.gcard[data-slide="${id}"] .gopen`).press('Enter')
}
