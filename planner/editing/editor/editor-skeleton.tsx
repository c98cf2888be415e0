import { useEffect, useState } from 'react'
import '../../shell/controls/placeholders.css'
import '../widgets/block-columns.css'
import './editor-skeleton.css'
import type { EditorKind } from '../../core/profile/editor-handover.ts'
import { classes } from '../../shell/base/classes.ts'
import { type HeaderSwitches, normaliseHeaderPrefs } from '../../shell/display/session-header-fields.ts'
import { EditorPage } from './editor-page.tsx'

const SHORTEST_STAY = 600

/** Whether the placeholder must show: until the data are there, and long enough not to flash. */
export function useSkeletonDelay(isLoaded: boolean): boolean {
  const [hasStayed, setHasStayed] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setHasStayed(true), SHORTEST_STAY)
    return () => clearTimeout(timer)
  }, [])
  return !(isLoaded && hasStayed)
}

/** The shape of the editor that is loading; `cab` says which fields its header will have. */
export function EditorSkeleton({ kind, cab }: { kind: EditorKind; cab?: HeaderSwitches }) {
  const isSession = kind === 'tr'
  return (
    <div className={classes('wsk', !isSession && 'kex')} role="status" aria-label="Cargando">
      <EditorPage bar={<Pieces of={['leave', 'undo', 'save', isSession && 'icon', 'icon']} />}>
        {isSession ? <SessionSkeleton cab={normaliseHeaderPrefs(cab)} /> : <ExerciseSkeleton />}
      </EditorPage>
    </div>
  )
}

function SessionSkeleton({ cab }: { cab: HeaderSwitches }) {
  return (
    <>
      <div className="skeleton-header">
        <Row of={[cab.crest && 'crest', cab.team && 'team']} />
        <Row of={[cab.date && 'field', cab.time && 'field']} />
        <Row of={[cab.season && 'field', cab.meso && 'field', cab.camp && 'field']} />
      </div>
      <Pieces of={['heading', 'title', 'part']} />
      <BlockSkeleton />
      <Pieces of={['part', 'folded']} />
    </>
  )
}

function ExerciseSkeleton() {
  return (
    <>
      <Pieces of={['title']} />
      <div className="part-tiles">
        <Pieces of={['field', 'field', 'field', 'field']} />
      </div>
      <BlockSkeleton lib />
    </>
  )
}

function BlockSkeleton({ lib = false }: { lib?: boolean }) {
  const tool = !lib && 'icon'
  return (
    <div className="skeleton-block cols-box">
      <div className="skeleton-header">
        <Row of={[tool, 'name']} />
        <Row of={['field', 'minutes']} />
        <Row of={['switch', 'full-screen', tool, tool]} />
      </div>
      <div className="cols">
        <Pieces of={['picture']} />
        <div className="txt">
          <Pieces of={['heading', 'text', 'heading', 'long-text', 'heading', 'text', 'heading']} />
          <Row of={['field', 'field']} />
        </div>
        <div className="cols-side">
          <Pieces of={['heading']} />
          {[1, 2, 3, 4].map(row => (
            <Row key={row} of={['name', 'minutes']} />
          ))}
          <Pieces of={['field']} />
        </div>
      </div>
    </div>
  )
}

interface PiecesProps {
  /** The kind of each shape. */
  of: readonly (string | false)[]
}

function Row({ of }: PiecesProps) {
  if (!of.some(Boolean)) return null
  return (
    <div className="skeleton-row">
      <Pieces of={of} />
    </div>
  )
}

function Pieces({ of }: PiecesProps) {
  // biome-ignore lint/suspicious/noArrayIndexKey: shapes have nothing else to tell them apart
  return of.map((kind, index) => kind && <i key={index} className={`ks skeleton-${kind}`} />)
}
