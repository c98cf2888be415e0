import { type ReactNode, useEffect, useState } from 'react'
import '../../shell/controls/placeholders.css'
import '../widgets/block-columns.css'
import './editor-skeleton.css'
import { blockTypes } from '../../core/blocks/catalogues.ts'
import type { EditorKind } from '../../core/profile/editor-handover.ts'
import { classes } from '../../shell/base/classes.ts'
import { type HeaderSwitches, normaliseHeaderPrefs } from '../../shell/display/session-header-fields.ts'
import { EditorPage } from './editor-page.tsx'

const SHORTEST_STAY_MS = 600

/** Whether the placeholder must show: until the data are there, and long enough not to flash. */
export function useSkeletonDelay(isLoaded: boolean): boolean {
  const [hasStayed, setHasStayed] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setHasStayed(true), SHORTEST_STAY_MS)
    return () => clearTimeout(timer)
  }, [])
  return !(isLoaded && hasStayed)
}

/** The shape of the editor that is loading; `cab` says which fields its header will have. */
export function EditorSkeleton({ kind, cab }: { kind: EditorKind; cab?: HeaderSwitches }) {
  const isSession = kind === 'tr'
  return (
    <div className={classes('wsk', !isSession && 'kex')} role="status" aria-label="Cargando">
      <EditorPage bar={<Pieces of={['wvolver', 'wundo', 'wguardar', isSession && 'wico', 'wico']} />}>
        {isSession ? <SessionSkeleton cab={normaliseHeaderPrefs(cab)} /> : <ExerciseSkeleton />}
      </EditorPage>
    </div>
  )
}

function SessionSkeleton({ cab }: { cab: HeaderSwitches }) {
  const fields = (...shown: boolean[]) => shown.map(isShown => isShown && 'wcampo')
  return (
    <>
      <div className="skeleton-header">
        <Row of={[cab.crest && 'wescudo crest', cab.team && 'wcampo skeleton-team']} />
        <Row of={fields(cab.date, cab.time)} />
        <Row of={fields(cab.season, cab.meso, cab.camp)} />
      </div>
      <Pieces of={['wtitulo', 'wentrada']} />
      <PartSkeleton>
        <BlockSkeleton />
      </PartSkeleton>
      <PartSkeleton>
        <Pieces of={['wplegado']} />
      </PartSkeleton>
    </>
  )
}

function PartSkeleton({ children }: { children: ReactNode }) {
  return (
    <div className="skeleton-part">
      <Pieces of={['wsect', 'wlinea']} />
      {children}
    </div>
  )
}

function ExerciseSkeleton() {
  return (
    <>
      <Pieces of={['wtitulo']} />
      <div className="part-tiles">
        <Pieces of={blockTypes.map(() => 'wtipo')} />
      </div>
      <BlockSkeleton lib />
    </>
  )
}

/** With `lib`, it has the shape of the exercise editor's block, which can't be folded, copied or deleted. */
function BlockSkeleton({ lib = false }: { lib?: boolean }) {
  const tool = !lib && 'wico'
  return (
    <div className="skeleton-block cols-box">
      <div className="skeleton-header">
        <Row of={[!lib && 'wchv', 'wnom']} />
        <Row of={['wcat', 'wdur']} />
        <Row of={['wseg', 'wico wfs', tool, tool]} />
      </div>
      <div className="cols">
        <Pieces of={['wimg']} />
        <div className="txt">
          <SkeletonField />
          <SkeletonField alto="wlarga" />
          <SkeletonField />
          <Pieces of={['wh3']} />
          <Row of={['wgk', 'wgk']} />
        </div>
        <div className="cols-side">
          <Pieces of={['wh3']} />
          {[1, 2, 3, 4].map(row => (
            <Row key={row} of={['wmn', 'wmq']} />
          ))}
          <Pieces of={['wadd']} />
        </div>
      </div>
    </div>
  )
}

function SkeletonField({ alto }: { alto?: string }) {
  return <Pieces of={['wh3', classes('warea', alto)]} />
}

interface PiecesProps {
  /** The kind of each shape. */
  of: readonly (string | false | undefined)[]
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
  return of.map((kind, index) => kind && <i key={index} className={`ks ${kind}`} />)
}
