import type { Blueprint } from '@vellora/records/blueprint/blueprint.ts'
import type { ReadingLook, WordsStyle } from '@vellora/records/checks/reference/reading-look.ts'
import { type ReadingMeasures, readingPace } from '@vellora/records/checks/reference/reading-measures.ts'
import { ownValue } from '@vellora/records/core/own-value.ts'
import { t } from '@vellora/records/core/words.ts'
import { EXAMPLE_BLUEPRINTS } from '@vellora/records/pipelines/recipe/example-blueprints.ts'
import { partChoices } from '@vellora/records/planning/compose/part-choices.ts'
import { type ChartRow, recipeChart } from '@vellora/records/planning/compose/recipe-chart.ts'
import type { ExampleId } from '@vellora/records/recipes/examples.ts'
import { type ChartMaker, hasMovingWords, placedByChart } from '@vellora/records/steps/chart-answers.ts'
import type { TextBox } from '@vellora/records/text-style/text-place.ts'
import { DEFAULT_TEXT_STYLE } from '@vellora/records/text-style/text-style.ts'
import { likedVideoFacts } from '../agent/agent.ts'

/** `found` is what the liked video showed of the Part, translated. */
export type ShownChartRow = ChartRow & { readonly found?: readonly string[] }

type Reading = { readonly measured: ReadingMeasures; readonly looked: ReadingLook }

// The texts of these tables are for `t`.
const PACES = { slow: 'Long shots', steady: 'Steady cuts', quick: 'Quick cuts', fast: 'Very fast cuts' }
const PICTURES = {
  talking: 'Somebody talking',
  filmed: 'Filmed footage',
  drawn: 'Drawn pictures',
  photos: 'Still photos',
  words: 'Mostly words',
  screen: 'A recorded screen',
}
const ZONES = {
  top: 'At the top',
  upper: 'Above the middle',
  middle: 'In the middle',
  lower: 'Below the middle',
}
const ARRIVALS = {
  cut: 'Words appear at once',
  rise: 'Words rise in',
  slam: 'Words slam in',
  type: 'Words are typed',
  sweep: 'Words sweep in',
  fade: 'Words fade in',
}
const SOUNDS = { music: 'Music only', voice: 'A voice only', voice_and_music: 'A voice over music' }

const CENTRES: Readonly<Record<string, number>> = { top: 0.28, middle: 0.5, bottom: 0.66 }
const BOX = { x: 0.5, width: 0.86, height: 0.3 } as const

/** The chart's Parts, four of which carry what a video that the Member likes showed. */
export function partsWithReading(
  example: ExampleId,
  blueprint: Blueprint = EXAMPLE_BLUEPRINTS[example],
  reading?: Reading,
  made?: Parameters<typeof recipeChart>[3],
): readonly ShownChartRow[] {
  const rows = recipeChart(blueprint, example, undefined, made)
  if (!reading) return rows
  const { words, sound } = reading.looked
  const picture = rows.find(({ place }) => place === 'on_screen')
  const line = rows.find(({ kind }) => kind === 'words')

  return rows.map(row => {
    if (row === picture) return { ...row, ...pictureFindings(reading, blueprint, row.part) }
    if (row === line && words !== 'none') return { ...row, ...wordsFindings(words) }
    if (row.kind !== 'sound' || sound === 'none') return row
    const isHeard = blueprint.parts.some(
      part => part.id === row.part && part.kind === 'sound' && sound.split('_and_').includes(part.role),
    )
    return isHeard ? { ...row, found: [t(SOUNDS[sound])] } : row
  })
}

/** Where a Recipe puts the words of its Posts; `undefined` leaves it to each Post. */
export function wordsBox(blueprint: Blueprint, maker: ChartMaker): TextBox | undefined {
  const { steps, wordsPlaced = null } = maker
  if (hasMovingWords(steps)) {
    return placedByChart({ ...DEFAULT_TEXT_STYLE, box: wordsPlaced }, { steps, blueprint }).box ?? undefined
  }
  const chosen = blueprint.parts.flatMap(part =>
    part.kind === 'words' ? (partChoices(blueprint, part.id, maker)?.chosen ?? []) : [],
  )[0]
  const y = chosen === undefined ? undefined : ownValue(CENTRES, chosen)
  return y === undefined ? undefined : { ...BOX, y }
}

/** A coloured ground has nothing of what the video shows. */
function pictureFindings({ looked, measured }: Reading, { parts }: Blueprint, shown: string) {
  const isGround = parts.some(part => part.id === shown && part.kind === 'scene' && part.draws === 'card')
  return {
    pick: PACES[readingPace(measured.cuts.shotSeconds.average)],
    found: [
      ...(looked.picture && !isGround ? [`${t(PICTURES[looked.picture])}.`] : []),
      ...likedVideoFacts(measured),
    ],
  }
}

function wordsFindings({ sit: [zone = 'middle'], arrive }: WordsStyle) {
  return { pick: ZONES[zone], found: [t(ARRIVALS[arrive])] }
}
