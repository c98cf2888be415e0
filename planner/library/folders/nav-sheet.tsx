import { type ReactNode, useEffect, useRef } from 'react'
import './nav-sheet.css'
import { keepTabInside } from '../../../common/tab-order.ts'
import {
  ALL_TEAMS,
  patchCalendarStore,
  setCalendarTeam,
  useCalendarStore,
} from '../../core/agenda/calendar-store.ts'
import { itemNouns, patchFolderStore, useFolderStore } from '../../core/folders/folder-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { moveByArrows } from '../../shell/base/arrow-keys.ts'
import { classes } from '../../shell/base/classes.ts'
import { useFocusScope } from '../../shell/base/focus-scope.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { swipeDownToClose } from '../../shell/dialogs/dialog-swipe.ts'
import { teamColour } from '../../shell/display/folder-look.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { useNamedTeams } from '../../shell/views/nav-lists.ts'
import { FolderTreeView } from './folder-tree-view.tsx'
import { openFolder, useOpenFolder } from './open-folder.ts'

/** Where the navigation has no room for its folders or teams, they rise from the bottom edge. */
export function NavSheet() {
  const kind = useFolderStore(state => state.npop)
  const showsTeams = useCalendarStore(state => state.npop)
  if (kind) return <FolderSheet w={kind} />
  return showsTeams && <TeamSheet />
}

function FolderSheet({ w }: { w: ListKind }) {
  const open = useOpenFolder(w)
  const [, items] = itemNouns(w)
  const choose = (id?: string) => {
    close()
    openFolder(w, id)
  }
  return (
    <Sheet label={`Carpetas de ${items}`}>
      <Row on={!open} mark={<Icon k="ls" z={21} />} name={`Todos los ${items}`} onClick={() => choose()} />
      <FolderTreeView w={w} sel={choose} />
    </Sheet>
  )
}

function TeamSheet() {
  const shown = useCalendarStore(state => state.ct)
  const choose = (team: string) => {
    close()
    setCalendarTeam(team, true)
    window.scrollTo({ top: 0 })
  }
  return (
    <Sheet label="Calendarios de los equipos">
      <Row
        on={shown === ALL_TEAMS}
        mark={<Icon k="ca" z={21} />}
        name="Todos los equipos"
        onClick={() => choose(ALL_TEAMS)}
      />
      {useNamedTeams().map(team => (
        <Row
          key={team.id}
          on={shown === team.n}
          mark={<i className="nav-sheet-dot" style={{ background: teamColour(team) }} />}
          name={team.n}
          onClick={() => choose(team.n)}
        />
      ))}
    </Sheet>
  )
}

function Row({
  on,
  mark,
  name,
  onClick,
}: {
  on: boolean
  mark: ReactNode
  name: string
  onClick: () => void
}) {
  return (
    <div className={classes('nav-sheet-row', on && 'on')}>
      <button type="button" role="menuitem" aria-current={on} onClick={onClick}>
        {mark}
        <span className="nav-sheet-name">{name}</span>
      </button>
    </div>
  )
}

function Sheet({ label, children }: { label: string; children: ReactNode }) {
  const backdrop = useRef<HTMLDivElement>(null)
  const sheet = useRef<HTMLDivElement>(null)
  useBackStep(true, close)
  useFocusScope(sheet)
  useEffect(() => {
    const box = sheet.current!
    const owner = { current: { hasChanges: () => false, requestClose: close } }
    const swipeRule = { grabs: () => box.scrollTop <= 0, slack: 6, share: 0.4, closesAfterMs: 200 }
    return swipeDownToClose(box, backdrop.current!, owner, swipeRule)
  }, [])

  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a large place to tap; the keyboard has Escape */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
      <div ref={backdrop} className="knbg" onClick={close} />
      <div
        ref={sheet}
        className="knpop"
        role="menu"
        aria-label={label}
        tabIndex={-1}
        onKeyDown={event => {
          moveByArrows(event, 'button')
          keepTabInside(event)
        }}
      >
        {children}
      </div>
    </>
  )
}

function close() {
  patchFolderStore({ npop: undefined })
  patchCalendarStore({ npop: false })
}
