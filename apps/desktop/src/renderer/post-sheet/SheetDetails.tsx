import type { Platform } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import { remakeFactsOf, remakeLines } from '@vellora/records/making/remake-place.ts'
import { accessAtLeast } from '@vellora/records/people/page.ts'
import type { PostVersion } from '@vellora/records/post-sheet/post-version.ts'
import { stuckCard } from '@vellora/records/post-sheet/stuck-card.ts'
import type { PostMusic } from '@vellora/records/posts/picture-post.ts'
import type { PostChannel } from '@vellora/records/posts/post-channels.ts'
import { postPlaces } from '@vellora/records/posts/post-places.ts'
import { postHasSlot } from '@vellora/records/posts/post-slot.ts'
import { useId, useState } from 'react'
import { TabPanel, Tabs } from '../kit/controls/Tabs.tsx'
import { copyText } from '../kit/copy-text.ts'
import { localTimeZone } from '../logic/dates.ts'
import { choiceLines } from '../logic/posts/choice-lines.ts'
import { newsBanner, postBanners } from '../logic/posts/post-banners.ts'
import { channelStateLines } from '../logic/posts/post-channels.ts'
import { redoLossLines } from '../logic/posts/post-redo.ts'
import { checksLine, isBeingMade, spentSoFarLines } from '../logic/posts/post-sheet.ts'
import { CaptionsTab } from './CaptionsTab.tsx'
import { ChannelTimesTab } from './ChannelTimesTab.tsx'
import { ClipNote } from './ClipNote.tsx'
import { ChecksTab } from './checks/ChecksTab.tsx'
import { StuckCardView } from './checks/StuckCardView.tsx'
import { MadeSteps, MakingState } from './MakingState.tsx'
import { MusicSection } from './MusicSection.tsx'
import { PostBanner } from './PostBanner.tsx'
import { ChannelStatusLines } from './SummarySections.tsx'
import type { SheetParts } from './sheet-actions.ts'
import { useSheetLessons } from './sheet-lessons.ts'
import { KeptSection, OtherParts } from './talking/KeptSection.tsx'
import { editOf, turnedLines } from './talking/kept-edits.ts'
import { TiktokEntry } from './tiktok/TiktokEntry.tsx'
import { VersionsList } from './VersionsList.tsx'

type DetailsProps = SheetParts & {
  readonly shown: PostVersion | undefined
  readonly onPick: (number: number) => void
}

type SheetTab = 'captions' | 'times' | 'checks'

/** The column of the Post's words: where it stands, the tabs, what it is made of and its Versions. */
export function SheetDetails({ shown, onPick, ...parts }: DetailsProps) {
  const { sheet, edits, actions, now } = parts
  const { post, busy } = sheet
  const { lessons, takeBack } = useSheetLessons(sheet)
  const panelId = useId()
  const zone = localTimeZone()
  const latest = post.versions.at(-1)
  const isEditor = accessAtLeast(post.access, 'editor')
  const stuck =
    latest && shown === latest
      ? stuckCard({ state: post.state, checks: latest.checks, fix: latest.fix })
      : null
  const losses = latest && isEditor && stuck?.action?.kind === 'fix' ? redoLossLines(latest) : []
  const [tab, setTab] = useState<SheetTab>(stuck || shown?.madeFiles ? 'checks' : 'captions')
  const checks = checksLine(shown?.checks ?? null)
  const { channels } = edits.channels.plan
  const linesOf = (rows: readonly PostChannel[]) => channelStateLines(rows, post, now, zone)

  const tiktok = (needsPick: boolean) =>
    edits.tiktok.entries
      .filter(entry => entry.needsPick === needsPick)
      .map(entry => (
        <TiktokEntry
          key={entry.channel.channelId}
          post={post}
          shown={entry}
          tiktok={edits.tiktok}
          busy={busy}
          now={now}
        />
      ))

  function openCaption(): void {
    setTab('captions')
    requestAnimationFrame(() => document.getElementById(panelId)?.querySelector('textarea')?.focus())
  }

  async function copy(caption: string): Promise<void> {
    await copyText(caption)
    sheet.showToast({ tone: 'success', title: t('Caption copied.'), text: '' })
  }

  return (
    <div className="ps-details">
      {sheet.news.length > 0 && <PostBanner banner={newsBanner(sheet.news)} />}
      {postBanners(post, now, zone).map(banner => (
        <PostBanner key={banner.title} banner={banner} />
      ))}
      <MakingState post={post} busy={busy} onStopTrial={isEditor ? actions.stopTrial.ask : undefined} />
      {post.clip && <ClipNote clip={post.clip} />}
      <div>
        <ChannelStatusLines
          status={linesOf(postPlaces({ ...post, channels }))}
          latest={latest}
          choices={choiceLines(post, channels)}
          onCopy={copy}
        />
        <Tabs<SheetTab>
          label={t('Post')}
          panelId={panelId}
          current={tab}
          onSelect={setTab}
          tabs={[
            { id: 'captions', label: t('Captions', { sense: 'post' }) },
            { id: 'times', label: t('Channels and times') },
            {
              id: 'checks',
              label: t('Checks'),
              count: checks.failed || undefined,
              attributes: { title: checks.text },
            },
          ]}
        />
      </div>
      {tiktok(true)}
      <TabPanel id={panelId} current={tab} className="ps-stack">
        {tab === 'captions' && (
          <CaptionsTab
            post={post}
            version={shown && !isBeingMade(shown) ? shown : undefined}
            edits={edits}
            writable={edits.writable && shown === latest}
            busy={busy}
            onTimes={() => setTab('times')}
          />
        )}
        {tab === 'times' && (
          <ChannelTimesTab
            post={post}
            status={linesOf(channels)}
            draft={edits.channels}
            retries={actions.retries}
            move={actions.move}
            busy={busy}
            now={now}
          />
        )}
        {tab === 'checks' && (
          <ChecksTab
            post={post}
            version={shown}
            lessons={lessons}
            fixesAsked={actions.fix.asked}
            keeping={isEditor ? actions.keptNotes : undefined}
            stuck={
              stuck && (
                <StuckCardView
                  card={isEditor ? stuck : { ...stuck, action: null }}
                  losses={losses}
                  busy={busy}
                  working={actions.fix.fixing}
                  onAction={kind => (kind === 'fix' ? actions.fix.press() : openCaption())}
                />
              )
            }
          />
        )}
      </TabPanel>
      {tiktok(false)}
      <Materials {...parts} shown={shown} />
      <VersionsList
        versions={post.versions}
        spent={spentSoFarLines(post)}
        hasStopped={post.state === 'failed'}
        shown={shown}
        now={now}
        lessons={lessons}
        onPick={onPick}
        onOnlyThisPost={isEditor ? takeBack : undefined}
      />
      {shown && <MadeSteps post={post} version={shown} />}
    </div>
  )
}

/** A picture Post's music, or a Talking Post's lines. */
function Materials({
  sheet: { post, busy, choices },
  edits,
  actions: { music, redo, snap },
  shown,
}: Omit<DetailsProps, 'onPick'>) {
  const heard = musicOn(post.music, edits.channels.plan.channels, shown)
  const mayChange = accessAtLeast(post.access, 'editor') && shown === post.versions.at(-1)
  const kept = shown?.talkingKept
  const losses = shown ? redoLossLines(shown) : []
  const mayTurn = mayChange && post.state === 'needs_approval'
  return (
    <>
      {heard && (
        <MusicSection
          music={mayChange ? heard : { ...heard, canChange: false, canRemove: false }}
          ask={{ pageId: post.pageId, postId: post.id }}
          busy={busy}
          picked={mayChange ? choices.chosen.track : undefined}
          losses={losses}
          onRemove={music.remove}
          onAdd={music.add}
          onPick={track => choices.choose('track', track)}
          onUse={music.change}
        />
      )}
      {kept && (
        <>
          <KeptSection
            key={shown.number}
            kept={kept}
            turned={mayTurn ? turnedLines(kept, choices.chosen.kept) : []}
            busy={busy}
            remake={[...remakeLines(remakeFactsOf(post)), ...losses]}
            onTurn={lines => choices.choose('kept', lines.map(editOf))}
            onSend={mayTurn ? redo.sendKept : undefined}
          />
          <OtherParts
            kept={kept}
            snapped={post.snapped}
            busy={busy || snap.snapping}
            onSnap={mayChange && postHasSlot(post.slotAt) ? snap.press : undefined}
          />
        </>
      )}
    </>
  )
}

/** On the ticked Channels. Where there is no track, the music is TikTok's own. An older Version had another one. */
function musicOn(
  music: PostMusic | undefined,
  channels: readonly PostChannel[],
  shown: PostVersion | undefined,
): PostMusic | undefined {
  const isTicked = (on: Platform) => channels.some(({ platform, included }) => platform === on && included)
  if (!music || !shown || (music.track === null && !isTicked('tiktok'))) return undefined
  if (music.previewVersion !== null && music.previewVersion !== shown.number) return undefined
  return { ...music, channels: music.channels.filter(({ platform }) => isTicked(platform)) }
}
