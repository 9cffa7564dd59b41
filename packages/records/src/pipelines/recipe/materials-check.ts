import {
  type Blueprint,
  type BlueprintPart,
  isPartRuleCall,
  linkedKindOf,
} from '../../blueprint/blueprint.ts'
import { joinedWithAnd } from '../../core/joined-words.ts'
import { ownValue } from '../../core/own-value.ts'
import { isNotBlank } from '../../core/parsed.ts'
import { t } from '../../core/words.ts'
import { LAUNCH_FILM_SCREENS_ACTION, LAUNCH_FILM_TRACK_ACTION } from '../../launch-film/launch-film.ts'
import type { LibraryAsset } from '../../library/library.ts'
import type { LibraryContents } from '../../library/library-cache.ts'
import { linksAsset, type PipelineLink } from '../../library/library-use.ts'
import { musicFoldersOf, ownAssetsOf } from '../../library/pipeline-assets.ts'
import { isLyricsFile } from '../../library/pipeline-songs.ts'
import type { Step } from '../../recipes/recipe.ts'
import { isGeneralDrawing } from '../../steps/fresh-steps.ts'
import { fittingExampleBlueprint } from './example-blueprints.ts'

/**
 * How many of each a Pipeline has of its own. Songs and videos do not count in the Music Folder. Without that, the songs
 * that are linked by themselves are the music.
 */
export type GivenMaterials = Readonly<Record<'videos' | 'songs' | 'lyrics' | 'music' | 'pictures', number>>

export type MaterialNeed = 'videos' | 'song' | 'lyrics' | 'clip' | 'pictures' | 'screens' | 'track'

/** Says that a Part gets free music. `link` holds the line in three pieces, of which the middle is a link. */
export type FreeMusicLine = {
  readonly part: string
  readonly line: string
  readonly link: { readonly before: string; readonly words: string; readonly after: string }
}

export type MaterialsCheck = {
  /** Each with the first Part that has it. */
  readonly needs: readonly {
    readonly need: MaterialNeed
    readonly part: string
    /** Tracks are linked, but by the Music Folder, where they are no song. */
    readonly inMusic?: true
  }[]
  readonly needsLine: string | null
  readonly supplied: readonly FreeMusicLine[]
}

const NEEDS: Readonly<
  Record<MaterialNeed, { readonly words: () => string; readonly metBy: keyof GivenMaterials }>
> = {
  videos: { words: () => t('your videos'), metBy: 'videos' },
  song: { words: () => t('your song'), metBy: 'songs' },
  lyrics: { words: () => t("the song's lyrics"), metBy: 'lyrics' },
  clip: { words: () => t('a clip of you talking'), metBy: 'videos' },
  pictures: { words: () => t('your photos'), metBy: 'pictures' },
  screens: { words: () => t('screens of your product'), metBy: 'pictures' },
  track: { words: () => t('a track from your Music folder'), metBy: 'music' },
}

const LINKED_NEEDS: Readonly<Record<string, MaterialNeed>> = {
  videos: 'videos',
  song: 'song',
  pictures: 'pictures',
}

/** The Parts of an Example that are the Member's own, although a step brings them. */
const EXAMPLE_MEMBER_PARTS: Readonly<Record<string, Readonly<Record<string, MaterialNeed>>>> = {
  talking: { clip: 'clip' },
  launch_film: { screens: 'screens', track: 'track' },
}

/** The steps that take such a Part from the Member's files. */
const TAKEN_BY: Readonly<Partial<Record<MaterialNeed, string>>> = {
  screens: LAUNCH_FILM_SCREENS_ACTION,
  track: LAUNCH_FILM_TRACK_ACTION,
}

const LINK_MARK = '\0'

export function givenMaterials(library: LibraryContents, links: readonly PipelineLink[]): GivenMaterials {
  const own = ownAssetsOf(library, links)
  const musicFolders = musicFoldersOf(library.folders, links)
  const inMusic = ({ folderId }: LibraryAsset) => musicFolders.has(folderId)
  const ofType = (wanted: LibraryAsset['type']) => own.filter(({ type }) => type === wanted)
  return {
    videos: ofType('video').filter(asset => !inMusic(asset)).length,
    songs: ofType('audio').filter(asset => !inMusic(asset)).length,
    lyrics: own.filter(isLyricsFile).length,
    music: ofType('audio').filter(musicFolders.size > 0 ? inMusic : ({ id }) => linksAsset(links, id)).length,
    pictures: ofType('image').length,
  }
}

/** What a Blueprint takes from the Member and the Pipeline's Library lacks. */
export function checkMaterials({
  blueprint: { parts },
  example,
  steps,
  given,
}: {
  readonly blueprint: Blueprint
  readonly example?: string | null
  /** Left out where they are the Example's own, as they start. */
  readonly steps?: readonly Step[]
  readonly given: GivenMaterials
}): MaterialsCheck {
  const memberParts = ownValue(EXAMPLE_MEMBER_PARTS, example ?? '')
  const songs = takesAnyTrack(example) ? given.songs + given.music : given.songs
  const counts = { ...given, songs }
  const needs = parts
    .flatMap(part =>
      [
        ownValue(memberParts, part.id),
        ownValue(LINKED_NEEDS, linkedKindOf(part) ?? ''),
        // A composed Recipe may hold the lyrics itself.
        example && !steps?.some(isGeneralDrawing) ? lyricsNeed(part, parts) : undefined,
      ]
        .filter(need => need !== undefined)
        .map(need => ({ need, part: part.id })),
    )
    .filter(({ need }) => counts[NEEDS[need].metBy] === 0 && !(steps && isBrought(need, steps)))
    .filter(({ need }, place, all) => all.findIndex(other => other.need === need) === place)
    .map(needed =>
      needed.need === 'song' && given.music > 0 ? { ...needed, inMusic: true as const } : needed,
    )
  const unscored = given.music > 0 ? [] : parts.filter(part => linkedKindOf(part) === 'music')
  return { needs, needsLine: needsLine(needs), supplied: unscored.map(({ id }) => freeMusicLine(id)) }
}

/** Under a line of the Member's own any track will do as the song, also one of the Music Folder. */
export function takesAnyTrack(example: string | null | undefined): boolean {
  return example === 'footage_line'
}

/** Whether the steps get such a Part elsewhere: a launch film's screens from its product's web address. */
function isBrought(need: MaterialNeed, steps: readonly Step[]): boolean {
  const action = TAKEN_BY[need]
  if (!action) return false
  const taking = steps.find(({ settings }) => settings.action === action)
  return !taking || isNotBlank(taking.settings.address)
}

export function materialThatMeets(need: MaterialNeed): keyof GivenMaterials {
  return NEEDS[need].metBy
}

/** The Blueprint that a Recipe's materials are checked by; without one there is nothing to check. */
export function materialsBlueprint(
  stored: Blueprint | null | undefined,
  example: string | null | undefined,
  steps: readonly Step[],
): Blueprint | undefined {
  return stored ?? (example ? fittingExampleBlueprint(example, steps) : undefined)
}

export function needsLine(needs: readonly { readonly need: MaterialNeed }[]): string | null {
  if (needs.length === 0) return null
  return t('Needs: {list}', { list: joinedWithAnd(needs.map(({ need }) => NEEDS[need].words())) })
}

export function freeMusicLine(part: string): FreeMusicLine {
  const marked = t('Each Post gets free background music from your Library. {link} to use your own.', {
    link: LINK_MARK,
  })
  const [before = '', after = ''] = marked.split(LINK_MARK)
  const words = t('Link a song')
  return { part, line: before + words + after, link: { before, words, after } }
}

/** Words that follow the Member's song are its lyrics. */
function lyricsNeed(
  { kind, items }: BlueprintPart,
  parts: readonly BlueprintPart[],
): MaterialNeed | undefined {
  const followed = kind === 'words' && isPartRuleCall(items) && parts.find(({ id }) => id === items.follow)
  return followed && followed.kind === 'sound' && linkedKindOf(followed) === 'song' ? 'lyrics' : undefined
}
