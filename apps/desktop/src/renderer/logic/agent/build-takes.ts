import { TAKE_SPECS, type TakePlan, type TakesTerms } from '@vellora/records/builds/build-takes.ts'
import { t, tn } from '@vellora/records/core/words.ts'
import { type BuildFact, priceFact } from './agent.ts'

export function buildTakesTerms(terms: TakesTerms): readonly BuildFact[] {
  return [
    {
      icon: 'clock',
      strong: t('About {from} to {to} minutes', terms.minutes),
      rest: t(' to make the takes'),
    },
    {
      icon: 'tries',
      strong: tn(terms.fixes, 'Up to {count} fix', 'Up to {count} fixes'),
      rest: t(' on the one you pick, then it stops'),
    },
    priceFact(
      terms,
      [
        t(' for the one you pick, made once. The takes themselves are free.'),
        t("What was bought already is kept where the take doesn't change it."),
      ].join(' '),
    ),
  ]
}

/** Takes of pictures differ only in where the words sit, and have nothing to play. */
export function buildTakesWords(arePictures = false) {
  return {
    seeMore: t('Build more options'),
    seeMoreLine: t('Not quite it? Build more options makes three other takes of this Post.'),
    askTitle: t('See it three other ways'),
    askLine: arePictures
      ? t('Vellora makes three takes of the same Post. They differ in where the words sit.')
      : t(
          'Vellora makes three takes of the same Post. They differ in how fast it goes, which shots it uses and where the words sit.',
        ),
    make: t('Make three takes'),
    notNow: t('Not now'),
    back: t('Back'),
    title: t('Pick the take you like'),
    line: arePictures
      ? t('Vellora finishes and checks the one you pick.')
      : t('Press a take to play it with sound. Vellora finishes and checks the one you pick.'),
    pick: t('Pick this one'),
    none: t('None of them is right?'),
    tellAgent: t('Tell the agent'),
    playTake: (name: string) => t('Play the take {name}', { name }),
    making: t('Making three takes'),
    makingLine: t('The same Post, three other ways. You pick one when they are ready.'),
    takeOf: (n: number, of: number) => t('Take {number} of {of}', { number: n, of }),
    leave: t('You can leave this screen. The takes show here when they are ready.'),
    stop: t('Stop'),
    stopping: t('Stopping. The takes that are ready stay.'),
    failed: t('No take came out'),
    failedLine: t('Nothing was posted or paid for, and what you had is still there.'),
    tryAgain: t('Try again'),
  }
}

export function takeWords({ id, levers }: Pick<TakePlan, 'id' | 'levers'>) {
  const spec = TAKE_SPECS[id]
  const lines = [
    levers.includes('footage') && t(spec.footage.line),
    levers.includes('words') && t(spec.words.line),
  ]
  return { name: t(spec.name), line: lines.filter(Boolean).join(' ') }
}
