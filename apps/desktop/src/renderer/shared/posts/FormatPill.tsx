/*
 * Draws a Post format as a chip with icon and label, or as the icon alone, both from one icon
 * table.
 */
import { formatLabel } from '@vellora/records/planning/chat-choices.ts'
import type { PipelineFormat } from '@vellora/records/posts/pipeline-format.ts'
import { classNames } from '../../kit/class-names.ts'
import { Chip } from '../../kit/controls/Chip.tsx'
import { Icon } from '../../kit/display/Icon.tsx'
import type { IconName } from '../../kit/display/icons.ts'

/**
 * Typed by `PipelineFormat`, so a new format does not compile until it has an icon here. A
 * picture's icon goes by the name 'image'.
 */
const FORMAT_ICONS: Readonly<Record<PipelineFormat, IconName>> = {
  reel: 'reel',
  story: 'story',
  picture: 'image',
  film: 'film',
}

type FormatPillProps = {
  readonly format: PipelineFormat
  readonly pictures?: number
  readonly className?: string
}

export function FormatPill({ format, pictures, className }: FormatPillProps) {
  return (
    <Chip className={classNames('format-pill', className)} data-format={format} icon={FORMAT_ICONS[format]}>
      {formatLabel(format, pictures)}
    </Chip>
  )
}

export function FormatMark({ format, size }: { readonly format: PipelineFormat; readonly size?: number }) {
  return <Icon name={FORMAT_ICONS[format]} size={size} />
}
