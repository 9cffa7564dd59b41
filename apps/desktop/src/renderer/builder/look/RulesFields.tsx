import type { Platform } from '@vellora/records/channels/channel.ts'
import { t } from '@vellora/records/core/words.ts'
import { hasHiddenCharacter } from '@vellora/records/people/page.ts'
import {
  RULES_LOOK_LIMITS as LIMITS,
  type PipelineRulesLook,
  type RulesLook,
} from '@vellora/records/pipelines/pipeline-rules-look.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { YOUTUBE_PRIVATE_UNTIL_AUDIT } from '@vellora/records/posts/post-channels.ts'
import { YOUTUBE_PRIVACY, YOUTUBE_PRIVACY_NAMES } from '@vellora/records/posts/youtube-privacy.ts'
import { useId } from 'react'
import { Field } from '../../kit/controls/Field.tsx'
import { Switch } from '../../kit/controls/Switch.tsx'
import { Notice } from '../../kit/display/Notice.tsx'
import { readColourCode } from '../../logic/pipelines/colours.ts'
import { publishingChoices } from '../../logic/pipelines/pipeline-settings.ts'
import { AiLabelPerPlatform, LevelChoice, MusicPerPlatform, TiktokPrivacyChoice } from './PlatformChoices.tsx'
import { PostCountStepper, RulesList, RulesRow } from './RulesRows.tsx'

export type RulesFieldsProps = {
  readonly settings: RulesLook
  /** What the online service adds to the stored settings. */
  readonly marks: Pick<PipelineRulesLook, 'tiktokPrivacyAsked' | 'youtubePrivacyHeld' | 'alsoStory'>
  readonly platforms: readonly Platform[]
  readonly format: PipelineFormat
  /** What the Pipeline's Posts do not have or its Recipe cannot keep to, and so is not asked. */
  readonly without: Readonly<Record<'captions' | 'colours' | 'themes' | 'quotes', boolean>>
  readonly editable: boolean
  readonly onChange: (change: Partial<RulesLook>) => void
}

type SwitchName = 'aiMadeLabel' | 'addMusic' | 'youtubeMadeForKids' | 'instagramTrialReels'

const YOUTUBE_ABOUT = {
  private: "Only the channel's owner can watch.",
  unlisted: 'Anyone with the link can watch.',
  public: 'Anyone can find and watch it.',
}

const YOUTUBE_LEVELS = YOUTUBE_PRIVACY.map(level => ({
  level,
  name: YOUTUBE_PRIVACY_NAMES[level],
  about: YOUTUBE_ABOUT[level],
}))

export function RulesFields({ settings: { rules }, without, editable, onChange }: RulesFieldsProps) {
  const change = (next: Partial<RulesLook['rules']>) => onChange({ rules: { ...rules, ...next } })
  const words = {
    editable,
    read: readPhrase,
    notAnItem: t('That has a character that cannot be seen or typed.'),
  }
  const stepper = (field: 'themeRest' | 'quoteMemory', name: string) => (
    <PostCountStepper
      name={name}
      value={rules[field]}
      most={LIMITS[field]}
      editable={editable}
      onChange={count => change({ [field]: count })}
    />
  )
  return (
    <>
      {!without.themes && (
        <>
          <RulesRow title="Themes" about="New Posts take turns among these.">
            <RulesList
              {...words}
              name={t('Themes')}
              noun={t('theme')}
              items={rules.themes}
              most={LIMITS.themes}
              mostChars={LIMITS.themeChars}
              onChange={themes => change({ themes })}
            />
          </RulesRow>
          <RulesRow
            title="A theme rests"
            about="Before it comes round again."
            end={stepper('themeRest', t('A theme rests'))}
          />
        </>
      )}
      {!without.quotes && (
        <RulesRow
          title="A quote waits"
          about="Before it may be used again."
          end={stepper('quoteMemory', t('A quote waits'))}
        />
      )}
      <RulesRow title="Words to avoid" about="No new Post says or shows these.">
        <RulesList
          {...words}
          name={t('Words to avoid')}
          noun={t('word or phrase')}
          items={rules.wordsToAvoid}
          most={LIMITS.words}
          mostChars={LIMITS.wordChars}
          onChange={wordsToAvoid => change({ wordsToAvoid })}
        />
      </RulesRow>
    </>
  )
}

export function LookFields({ settings: { look }, without, editable, onChange }: RulesFieldsProps) {
  const change = (next: Partial<RulesLook['look']>) => onChange({ look: { ...look, ...next } })
  const note = (field: 'captions' | 'voice', label: string, placeholder: string) => (
    <Field
      aria-label={label}
      placeholder={editable ? placeholder : t('None set.')}
      maxLength={LIMITS.noteChars}
      readOnly={!editable}
      value={look[field]}
      onChange={event => change({ [field]: event.currentTarget.value })}
    />
  )
  return (
    <>
      {!without.captions && (
        <RulesRow title="Captions" sense="post" about="A note on how the captions should read.">
          {note('captions', t('Captions', { sense: 'post' }), t('Short, warm, no exclamation marks'))}
        </RulesRow>
      )}
      {!without.colours && (
        <RulesRow title="Colours" about="The colours that new Posts are drawn in.">
          <RulesList
            swatches
            name={t('Colours')}
            noun={t('colour code')}
            items={look.colours}
            most={LIMITS.colours}
            mostChars={7}
            editable={editable}
            read={readColourCode}
            notAnItem={t('Colours are written like #1a2b3c, six digits after the #.')}
            onChange={colours => change({ colours })}
          />
        </RulesRow>
      )}
      <RulesRow title="Voice" about="A note on how its words should sound, said or written.">
        {note('voice', t('Voice'), t('Calm and unhurried'))}
      </RulesRow>
    </>
  )
}

export function PlatformFields({ settings, marks, platforms, format, editable, onChange }: RulesFieldsProps) {
  const id = useId()
  const choices = publishingChoices({ format, platforms })
  const switched = (name: SwitchName, title: string) => ({
    title,
    end: (
      <Switch
        label={t(title)}
        on={settings[name]}
        disabled={!editable}
        onChange={on => onChange({ [name]: on })}
      />
    ),
  })
  return (
    <>
      <RulesRow
        {...switched('aiMadeLabel', 'AI-made label')}
        about="Tells each platform that the Post was made with AI."
      >
        <AiLabelPerPlatform platforms={platforms} on={settings.aiMadeLabel} />
      </RulesRow>
      {choices.includes('addMusic') && (
        <RulesRow
          {...switched('addMusic', 'Add music')}
          about="Pictures go out with music where a platform allows it."
        >
          <MusicPerPlatform platforms={platforms} on={settings.addMusic} />
        </RulesRow>
      )}
      {choices.includes('tiktokPrivacy') && (
        <RulesRow
          platform="tiktok"
          title="Who can watch on TikTok"
          titleId={`${id}-tiktok`}
          about="For each new Post."
        >
          {marks.tiktokPrivacyAsked ? (
            <Notice>{t('TikTok has this chosen for each Post, when it is approved.')}</Notice>
          ) : (
            <TiktokPrivacyChoice
              labelId={`${id}-tiktok`}
              level={settings.tiktokPrivacy}
              editable={editable}
              onPick={tiktokPrivacy => onChange({ tiktokPrivacy })}
            />
          )}
        </RulesRow>
      )}
      {choices.includes('youtubePrivacy') && (
        <>
          <RulesRow
            platform="youtube"
            title="Who can watch on YouTube"
            titleId={`${id}-youtube`}
            about="For each new Post."
          >
            <LevelChoice
              labelId={`${id}-youtube`}
              levels={YOUTUBE_LEVELS}
              level={settings.youtubePrivacy}
              editable={editable}
              onPick={youtubePrivacy => onChange({ youtubePrivacy })}
            />
            {marks.youtubePrivacyHeld && <Notice>{t(YOUTUBE_PRIVATE_UNTIL_AUDIT)}</Notice>}
          </RulesRow>
          <RulesRow
            {...switched('youtubeMadeForKids', 'Made for kids')}
            platform="youtube"
            about="YouTube then turns comments and personalised ads off."
          />
        </>
      )}
      {choices.includes('instagramTrialReels') && (
        <RulesRow
          {...switched('instagramTrialReels', 'Trial Reels')}
          platform="instagram"
          about="Instagram shows a new Reel first to people who do not follow you."
        >
          {marks.alsoStory && settings.instagramTrialReels && (
            <Notice>{t('Each Reel is also shared as a Story, which your followers do see.')}</Notice>
          )}
        </RulesRow>
      )}
    </>
  )
}

function readPhrase(typed: string): string | undefined {
  const phrase = typed.trim().replaceAll(/\s+/g, ' ')
  return hasHiddenCharacter(phrase) ? undefined : phrase
}
