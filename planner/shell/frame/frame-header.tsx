import { useState } from 'react'
import './frame-header.css'
import { patchExerciseStore, useExerciseStore } from '../../core/exercises/exercise-store.ts'
import type { SortedList } from '../../core/lists/sorting.ts'
import { useApp, type View } from '../../core/profile/context.ts'
import { patchSessionStore, useSessionStore } from '../../core/sessions/session-store.ts'
import { Icon } from '../pictures/icons.tsx'
import { ProfileAvatar } from '../pictures/profile-avatar.tsx'
import { NavClubLogo } from './club-logo.tsx'
import { ProfileMenu } from './profile-menu.tsx'
import { SearchBox } from './search-box.tsx'
import { SortButton } from './sort-button.tsx'

const SORTED: Readonly<Partial<Record<View, SortedList>>> = { dash: 'tr', exlist: 'ex', favs: 'fv' }

/** The bar over every view: search, order and layout of its list, and the profile in use. */
export function FrameHeader({ view }: { view: View }) {
  const list = SORTED[view]
  return (
    <header className="kt">
      <h1 className="visually-hidden">VELMAR Norba</h1>
      <NavClubLogo />
      <SearchBox view={view} />
      {list && <SortButton key={list} list={list} />}
      {view === 'dash' && <SessionLayout />}
      {view === 'exlist' && <ExerciseLayout />}
      <ProfileButton />
    </header>
  )
}

function SessionLayout() {
  const trv = useSessionStore(state => state.trv)
  return <LayoutButton layout={trv} onChange={trv => patchSessionStore({ trv })} />
}

function ExerciseLayout() {
  const xv = useExerciseStore(state => state.xv)
  return <LayoutButton layout={xv} onChange={xv => patchExerciseStore({ xv })} />
}

type Layout = 'list' | 'grid'

function LayoutButton({ layout, onChange }: { layout: Layout; onChange: (layout: Layout) => void }) {
  const [next, label, icon] =
    layout === 'grid'
      ? (['list', 'Ver en lista', 'ls'] as const)
      : (['grid', 'Ver en cuadrícula', 'gr'] as const)
  return (
    <button type="button" className="header-tool kvwb" title={label} onClick={() => onChange(next)}>
      <Icon k={icon} z={21} />
    </button>
  )
}

function ProfileButton() {
  const { prof } = useApp()
  const [isOpen, setIsOpen] = useState(false)
  if (!prof) return null
  return (
    <>
      <button
        type="button"
        className="kprof"
        aria-label={`Perfil: ${prof.name}`}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <span className="profile-button-name">{prof.name}</span>
        <ProfileAvatar profile={prof} size={36} />
      </button>
      {isOpen && <ProfileMenu onClose={() => setIsOpen(false)} />}
    </>
  )
}
