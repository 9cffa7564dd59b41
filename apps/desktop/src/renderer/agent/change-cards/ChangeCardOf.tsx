import { isAddonShown } from '@vellora/records/agent/changes/agent-addons.ts'
import type { AnyShownChange } from '@vellora/records/agent/changes/agent-changes.ts'
import { isComputerShown } from '@vellora/records/agent/changes/agent-computer.ts'
import { isDeleteShown } from '@vellora/records/agent/changes/agent-files.ts'
import { isManualShown } from '@vellora/records/agent/changes/agent-manual-shown.ts'
import { isMemberShown } from '@vellora/records/agent/changes/agent-members.ts'
import { isPipelineLiveShown } from '@vellora/records/agent/changes/agent-pipeline-live.ts'
import { isPostChangeShown } from '@vellora/records/agent/changes/agent-post-changes.ts'
import { isPostSheetShown } from '@vellora/records/agent/changes/agent-post-shown.ts'
import { AddonChangeCard, ComputerSettingsCard } from './ComputerChangeCards.tsx'
import { DeleteCard, LibraryMoveCard } from './LibraryChangeCards.tsx'
import {
  ConnectChannelCard,
  DisconnectChannelCard,
  MemberChangeCard,
  PageLookCard,
} from './PageChangeCards.tsx'
import { GoLiveChangeCard, PipelineChangeCard } from './PipelineChangeCards.tsx'
import { ManualMakingChangeCard, PostMoveCard, PostSheetChangeCard } from './PostChangeCards.tsx'

/** The card for a change block of any kind. */
export function ChangeCardOf({ block }: { readonly block: AnyShownChange }) {
  if (isPostSheetShown(block)) return <PostSheetChangeCard block={block} />
  if (isPostChangeShown(block)) return <PostMoveCard block={block} />
  if (isManualShown(block)) return <ManualMakingChangeCard block={block} />
  if (isAddonShown(block)) return <AddonChangeCard block={block} />
  if (isComputerShown(block)) return <ComputerSettingsCard block={block} />
  if (isMemberShown(block)) return <MemberChangeCard block={block} />
  if (isPipelineLiveShown(block)) return <GoLiveChangeCard block={block} />
  if (isDeleteShown(block)) return <DeleteCard block={block} />
  switch (block.action) {
    case 'move_asset':
      return <LibraryMoveCard block={block} />
    case 'change_page':
      return <PageLookCard block={block} />
    case 'connect_channel':
      return <ConnectChannelCard block={block} />
    case 'disconnect_channel':
      return <DisconnectChannelCard block={block} />
    default:
      return <PipelineChangeCard block={block} />
  }
}
