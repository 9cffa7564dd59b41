import { PLATFORM_NAMES, type Platform } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import { aiMadeLabelPlace } from '@vellora/records/posts/ai-made-label.ts'
import {
  TIKTOK_PRIVACY_LEVELS,
  TIKTOK_PRIVACY_NAMES,
  type TiktokPrivacyLevel,
} from '@vellora/records/posts/tiktok-choices.ts'
import { Chip, ToggleChip } from '../../kit/controls/Chip.tsx'
import { PlatformMark } from '../../kit/display/PlatformMark.tsx'
import { musicNotes } from '../../logic/posts/post-pictures.ts'

type ChoiceProps<Level> = {
  readonly labelId: string
  readonly level: Level
  readonly editable: boolean
  readonly onPick: (level: Level) => void
}

type Levels<Level> = readonly { readonly level: Level; readonly name: string; readonly about: string }[]

type PerPlatformProps = { readonly platforms: readonly Platform[]; readonly on: boolean }

const TIKTOK_ABOUT: Readonly<Record<TiktokPrivacyLevel, string>> = {
  PUBLIC_TO_EVERYONE: 'Anyone on TikTok can watch.',
  FOLLOWER_OF_CREATOR: 'Those who follow the account.',
  MUTUAL_FOLLOW_FRIENDS: 'Followers whom the account follows back.',
  SELF_ONLY: 'Nobody but the account itself.',
}

const LABEL_DOES: Readonly<Record<Platform, string>> = {
  instagram: 'Instagram shows its "AI info" label on the Post.',
  facebook: 'Facebook takes no label from Vellora. Set it on the Post there.',
  tiktok: 'TikTok marks the Post as AI-generated.',
  youtube: 'YouTube says that the video is altered or synthetic.',
  x: 'X marks the Post as made with AI.',
}

export function TiktokPrivacyChoice(props: ChoiceProps<TiktokPrivacyLevel>) {
  const levels = TIKTOK_PRIVACY_LEVELS.map(level => ({
    level,
    name: TIKTOK_PRIVACY_NAMES[level],
    about: TIKTOK_ABOUT[level],
  }))
  return <LevelChoice {...props} levels={levels} />
}

export function LevelChoice<Level extends string>({
  labelId,
  level: current,
  levels,
  editable,
  onPick,
}: ChoiceProps<Level> & { readonly levels: Levels<Level> }) {
  return (
    <fieldset className="level-choice" aria-labelledby={labelId}>
      {levels.map(({ level, name, about }) => (
        <ToggleChip
          key={level}
          pressed={level === current}
          disabled={!editable}
          onClick={() => onPick(level)}
        >
          <b>{t(name)}</b> <span>{t(about)}</span>
        </ToggleChip>
      ))}
    </fieldset>
  )
}

export function MusicPerPlatform({ platforms, on }: PerPlatformProps) {
  const notes = musicNotes(platforms)
  if (notes.length === 0)
    return <Note>{t('Choose the Channels it posts to and this says what the music does on each.')}</Note>
  if (!on)
    return <Note>{t('Off: new Posts go out with no music. A Member can still add music to one Post.')}</Note>
  return (
    <ul className="platform-lines vl-well vl-small" aria-label={t('What the music does on each platform')}>
      {notes.map(({ platform, text }) => (
        <li key={platform}>
          <PlatformMark platform={platform} size="lg" label={PLATFORM_NAMES[platform]} />
          {text}
        </li>
      ))}
    </ul>
  )
}

export function AiLabelPerPlatform({ platforms, on }: PerPlatformProps) {
  if (platforms.length === 0)
    return <Note>{t('Choose the Channels it posts to and this says what the label does on each.')}</Note>
  if (!on)
    return (
      <Note>
        {t(
          "Off: Vellora sends no AI-made label. The platforms' own rules for AI-made content still apply to you.",
        )}
      </Note>
    )
  return (
    <ul className="platform-lines vl-well vl-small" aria-label={t('What the label does on each platform')}>
      {[...new Set(platforms)].map(platform => {
        const isSent = aiMadeLabelPlace(platform, 'direct_post') !== undefined
        return (
          <li key={platform} data-label={isSent ? 'sent' : 'by-hand'}>
            <PlatformMark platform={platform} size="lg" label={PLATFORM_NAMES[platform]} />
            {t(LABEL_DOES[platform])}
            <Chip icon={isSent ? 'check' : 'hand'}>{isSent ? t('Sent') : t('By hand')}</Chip>
          </li>
        )
      })}
    </ul>
  )
}

function Note({ children }: { readonly children: string }) {
  return <p className="vl-well vl-small vl-muted">{children}</p>
}
