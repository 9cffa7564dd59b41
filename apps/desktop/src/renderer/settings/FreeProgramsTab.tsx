/*
 * Lists the free programs the app is built on as two headed groups of rows, each of which folds
 * open to a licence link, source links and sometimes a note. The tab splits its list by group,
 * each group keeps the ids of its own open rows, and a row holds no state: a press goes up through
 * onToggle and comes back down as isOpen. Uses and notes go through t, while names, versions and
 * licence labels are shown as given.
 */
import { t } from '@vellora/records/core/words.ts'
import { useId, useState } from 'react'
import { Chip } from '../kit/controls/Chip.tsx'
import { RowList } from '../kit/display/Card.tsx'
import { Icon } from '../kit/display/Icon.tsx'
import { SectionHead } from '../kit/display/PageHeader.tsx'
import { Row } from '../kit/display/Row.tsx'
import { OutsideLink } from '../shared/OutsideLink.tsx'
import { FREE_PROGRAMS, type FreeProgram } from './free-programs.ts'
import './FreePrograms.css'

export function FreeProgramsTab({
  programs = FREE_PROGRAMS,
}: {
  readonly programs?: readonly FreeProgram[]
}) {
  // Keeps the list's own order inside a group. Only 'video' and 'other' are asked for below, so a
  // new group needs its own ProgramGroup here before its programs show.
  const inGroup = (wanted: FreeProgram['group']) => programs.filter(({ group }) => group === wanted)
  return (
    <>
      <p className="vl-muted">
        {t(
          'Vellora is built on free programs made by other people. Press one to read its licence and, where the licence asks for it, to get its source.',
        )}
      </p>
      <ProgramGroup
        title={t('Making the video')}
        line={t("Draws and saves every Post's video")}
        programs={inGroup('video')}
      />
      <ProgramGroup
        title={t('Helpers')}
        line={t('Cuts, slow motion, sharpening, captions and a font')}
        programs={inGroup('other')}
      />
    </>
  )
}

type ProgramGroupProps = {
  readonly title: string
  readonly line: string
  readonly programs: readonly FreeProgram[]
}

function ProgramGroup({ title, line, programs }: ProgramGroupProps) {
  const groupId = useId()
  // Holds a list of ids, so several rows can be open at once. With ['a'] open, pressing 'b' gives
  // ['a', 'b'], and pressing 'a' after that gives ['b'].
  const [opened, setOpened] = useState<readonly string[]>([])
  const toggle = (id: string) =>
    setOpened(opened.includes(id) ? opened.filter(other => other !== id) : [...opened, id])
  // Comes after the hooks because React needs the same hooks to run on every render. An empty
  // group shows no heading either.
  if (programs.length === 0) return null
  return (
    <section aria-labelledby={groupId}>
      <SectionHead size="card" title={title} titleId={groupId} lead={line} />
      <RowList>
        {programs.map(program => (
          <ProgramRow
            key={program.id}
            program={program}
            foldId={`${groupId}-${program.id}`}
            isOpen={opened.includes(program.id)}
            onToggle={() => toggle(program.id)}
          />
        ))}
      </RowList>
    </section>
  )
}

type ProgramRowProps = {
  readonly program: FreeProgram
  /**
   * Ties the row's button to its fold through aria-controls, so it must be unique on the page. The
   * group's useId in front of the program's id sees to that.
   */
  readonly foldId: string
  readonly isOpen: boolean
  readonly onToggle: () => void
}

/**
 * The fold stays in the page while closed, and inert keeps its links out of reach of the Tab key
 * until the row opens.
 */
function ProgramRow({ program, foldId, isOpen, onToggle }: ProgramRowProps) {
  const { name, version, uses, licence, licenceText, source, note } = program
  const title = (
    <bdi>
      {name} {version && <span className="program-version vl-muted vl-tabular">{version}</span>}
    </bdi>
  )
  return (
    <div className="program" data-open={isOpen}>
      <Row
        as="button"
        title={title}
        note={t(uses)}
        aria-expanded={isOpen}
        aria-controls={foldId}
        onClick={onToggle}
      >
        <Chip dir="ltr">{licence}</Chip>
        <Icon name="chevronDown" />
      </Row>
      <fieldset
        id={foldId}
        className="program-fold"
        aria-label={t('{name}: licence and source', { name })}
        data-open={isOpen}
        inert={!isOpen}
      >
        <dl>
          <dt>{t('Licence')}</dt>
          <dd>
            <OutsideLink href={licenceText.url}>{licenceText.label}</OutsideLink>
          </dd>
          {source.length > 0 && <dt>{t('Source')}</dt>}
          {source.map(({ label, url }) => (
            <dd key={url}>
              <OutsideLink href={url}>{label}</OutsideLink>
            </dd>
          ))}
        </dl>
        {note && <p className="vl-small vl-muted">{t(note)}</p>}
      </fieldset>
    </div>
  )
}
