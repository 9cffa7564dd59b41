/*
 * Puts English text from the online service into the window's language. Sentences with a changing
 * part, such as a count or a platform's name, are recognised by pattern and rebuilt from
 * translated pieces. Other text goes to `translateSentence`, which looks up the whole and then
 * splits it into sentences, and keeps the English if any part is unknown.
 */
import { joinedWithAnd } from '@vellora/records/core/joined-words.ts'
import { knownTexts, t, tn, wordsLanguage } from '@vellora/records/core/words.ts'
import type { HeadlineChange } from '@vellora/records/stats/stats-headline.ts'
import { isolated } from './members.ts'

/** An English sentence of the online service in the window's language; never half translated. */
export function translateSentence(text: string): string {
  return wordsLanguage() === 'en' ? text : (wholeTranslation(text) ?? text)
}

/** Why a platform did not take a Post, in the window's language where the words are the service's own. */
export function platformErrorWords(error: string): string {
  const [, platformName] = /^(\w+) did not take this Post\.$/.exec(error) ?? []
  return platformName
    ? t('{platformName} did not take this Post.', { platformName })
    : translateSentence(error)
}

/** A change against the days before: "+12%" or "−0.3 points". */
export function changeWords({ text }: HeadlineChange): string {
  // Only a change in points holds a word to translate; "+12%" does not match and is returned as it
  // came.
  const [, size] = /^(\S+) points$/.exec(text) ?? []
  return size && wordsLanguage() !== 'en' ? `${isolated(size)} ${t('points')}` : text
}

/** A headline card's note in the window's language. */
export function statsSentenceWords(note: string): string {
  const [, count, noun] = /^(\d+) (Posts?|Story|Stories) published$/.exec(note) ?? []
  if (noun) {
    return noun.startsWith('Post')
      ? tn(Number(count), '{count} Post published', '{count} Posts published')
      : tn(Number(count), '{count} Story published', '{count} Stories published')
  }
  // Placed after the counts of Posts and Stories, which go through `tn` in English too. The
  // patterns below serve the other languages alone.
  if (wordsLanguage() === 'en') return note

  const [, place, formatCount, followers] = /^(.+) · (\S+) (followers?) now$/.exec(note) ?? []
  if (place && formatCount) {
    const value = followers === 'follower' ? t('follower') : t('followers')
    return t('{where} · {count} {viewers} now', {
      where: isolated(placeWords(place)),
      count: formatCount,
      viewers: value,
    })
  }
  const [, names, rest] = /^(.+?) only\. (.+)$/.exec(note) ?? []
  if (names && rest) {
    // The names are split at commas and "and", then joined again in the way of the window's
    // language.
    return t('{names} only. {rest}', {
      names: joinedWithAnd(names.split(/, | and /)),
      rest: translateSentence(rest),
    })
  }
  return placeWords(note)
}

export function placeWords(place: string): string {
  const [, length, noun] = /^across (\d+) (Channels?)$/.exec(place) ?? []
  if (length)
    return t('across {count} {channels}', {
      count: length,
      channels: noun === 'Channel' ? t('Channel') : t('Channels'),
    })
  const [, platformName] = /^on (.+)$/.exec(place) ?? []
  return platformName ? t('on {platformName}', { platformName }) : translateSentence(place)
}

/**
 * Tries the longest known beginning first. For sentences A B C it looks up "A B" and then C, and
 * after that A and then "B C". One part without a translation makes that split fail, so no mixture
 * of languages comes out.
 */
function wholeTranslation(text: string): string | undefined {
  const whole = entryFor(text)
  if (whole !== undefined) return whole
  // Splits at a space only between end punctuation and a capital letter, so "0.3 points" stays
  // whole.
  const sentences = text.split(/(?<=[.!?]) (?=\p{Lu})/u)
  for (let length = sentences.length - 1; length >= 1; length--) {
    const head = entryFor(sentences.slice(0, length).join(' '))
    const rest = head && wholeTranslation(sentences.slice(length).join(' '))
    if (rest) return `${head} ${rest}`
  }
  return undefined
}

function entryFor(text: string): string | undefined {
  const translated = t(text)
  // An unchanged text may be a missing entry or a translation that equals the English;
  // `knownTexts` tells the two apart.
  return translated !== text || knownTexts().includes(text) ? translated : undefined
}
