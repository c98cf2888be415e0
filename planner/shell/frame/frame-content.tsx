import { type ReactNode, Suspense, useEffect, useRef } from 'react'
import type { View } from '../../core/app/context.ts'
import { useFolderStore } from '../../core/folder-store.ts'
import { useSessionStore } from '../../core/session-store.ts'
import { classes } from '../classes.ts'
import { EmptyBox, LoadingRows } from '../placeholders.tsx'
import { SettingsHeader } from '../settings/settings-header.tsx'
import { SettingsRouter } from '../settings/settings-router.tsx'
import { FavouritesHeader } from './favourites-header.tsx'
import { ScreenGuard } from './screen-failure.tsx'
import { ScreenToCome } from './screen-to-come.tsx'
import { frameScreens } from './screens.ts'
import { isListView, navViewOf, VIEW_TITLES } from './views.ts'

/** The shown view with its title. Another place begins anew; the settings pages are one place. */
export function FrameContent({ view }: { view: View }) {
  const main = useRef<HTMLElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every view takes what was pressed in the last one with it
  useEffect(() => {
    if (document.activeElement === document.body) goOnFrom(main.current!)
  }, [view])
  return (
    <main
      key={navViewOf(view)}
      ref={main}
      aria-label={VIEW_TITLES[view]}
      className={classes('km', isListView(view) && 'klist')}
    >
      <ScreenGuard key={view}>
        <Suspense fallback={<ComingScreen view={view} />}>
          <Screen view={view} />
        </Suspense>
      </ScreenGuard>
    </main>
  )
}

/** While the code of a screen is fetched, everything around it can be used. */
function ComingScreen({ view }: { view: View }) {
  const isSettingsPage = view.startsWith('set') && view !== 'settings'
  return (
    <>
      {isSettingsPage ? <SettingsHeader t={VIEW_TITLES[view] ?? ''} /> : <Title view={view} />}
      <LoadingRows />
    </>
  )
}

/** The next press of Tab leads into it, and screen readers say its name. */
function goOnFrom(place: HTMLElement) {
  place.tabIndex = -1
  place.focus({ preventScroll: true })
  place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true })
}

function Screen({ view }: { view: View }) {
  const { dash: Sessions, exlist: Exercises, cal: Calendar } = frameScreens.views
  const showsExercises = useFolderStore(state => state.favt === 'ex')
  switch (view) {
    case 'dash':
      return (
        <>
          <Title view={view}>
            {/* The list says here how many sessions it shows. */}
            <span id="khn">{!Sessions && <SessionCount />}</span>
          </Title>
          {Sessions ? <Sessions /> : <ScreenToCome />}
        </>
      )
    case 'exlist':
      return (
        <>
          <Title view={view} />
          {Exercises ? <Exercises /> : <ScreenToCome />}
        </>
      )
    case 'favs': {
      const Favourites = showsExercises ? Exercises : Sessions
      return (
        <>
          <FavouritesHeader />
          {Favourites ? <Favourites favOnly /> : <ScreenToCome />}
        </>
      )
    }
    case 'settings':
      return (
        <>
          <Title view={view} />
          <div className="kceja" aria-hidden="true" />
          <SettingsRouter view={view} />
        </>
      )
    case 'pizarra':
      return (
        <>
          <Title view={view} />
          <EmptyBox k="lp">Aquí irá la pizarra (Tesel).</EmptyBox>
        </>
      )
  }
  if (view === 'cal' && Calendar) return <Calendar />
  if (view.startsWith('set')) return <SettingsRouter view={view} />
  return (
    <>
      <Title view={view} />
      <ScreenToCome />
    </>
  )
}

function Title({ view, children }: { view: View; children?: ReactNode }) {
  return (
    <h2 className="kh">
      {VIEW_TITLES[view]} {children}
    </h2>
  )
}

function SessionCount() {
  return useSessionStore(state => state.saved.length)
}
