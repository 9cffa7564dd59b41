import type { ConnectShown, DisconnectShown } from '@vellora/records/agent/changes/agent-channels.ts'
import type { MemberShown } from '@vellora/records/agent/changes/agent-members.ts'
import type { PageShown } from '@vellora/records/agent/changes/agent-page-look.ts'
import { pageLookCardWords } from '../../logic/agent/change-cards.ts'
import {
  connectChannelCardWords,
  disconnectChannelCardWords,
} from '../../logic/agent/change-cards-channels.ts'
import { memberCardWords } from '../../logic/agent/change-cards-members.ts'
import { pageChangedNotice } from '../../shared/change-notices.ts'
import { ChangeCard } from './ChangeCard.tsx'

const MEMBER_TILES = {
  invite_member: { icon: 'mail' },
  resend_invitation: { icon: 'mail' },
  cancel_invitation: { icon: 'mail', tone: 'warn' },
  change_access: { icon: 'users' },
  remove_member: { icon: 'user', tone: 'warn' },
} as const

export function PageLookCard({ block }: { readonly block: PageShown }) {
  return (
    <ChangeCard
      block={block}
      words={pageLookCardWords(block)}
      names={[block.pageName, block.from.name, block.to.name]}
      tile={{ icon: 'edit' }}
      onChanged={pageChangedNotice}
    />
  )
}

export function MemberChangeCard({ block }: { readonly block: MemberShown }) {
  return (
    <ChangeCard
      block={block}
      words={memberCardWords(block)}
      names={[block.who, block.pageName, 'name' in block ? block.name : undefined]}
      tile={MEMBER_TILES[block.action]}
      onChanged={pageChangedNotice}
    />
  )
}

export function ConnectChannelCard({ block }: { readonly block: ConnectShown }) {
  return (
    <ChangeCard
      block={block}
      words={connectChannelCardWords(block)}
      names={[block.channel?.name, block.pageName]}
      tile={{ platform: block.platform }}
      waitsElsewhere
    />
  )
}

export function DisconnectChannelCard({ block }: { readonly block: DisconnectShown }) {
  return (
    <ChangeCard
      block={block}
      words={disconnectChannelCardWords(block)}
      names={[block.channel.name, block.pageName, ...block.pipelines.map(({ name }) => name)]}
      tile={{ platform: block.channel.platform }}
    />
  )
}
