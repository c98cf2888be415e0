import { Suspense, useEffect, useRef } from 'react'
import { useFolderStore } from '../../core/folders/folder-store.ts'
import type { View } from '../../core/profile/context.ts'
import { classes } from '../base/classes.ts'
import { moveFocusTo } from '../base/lost-focus.ts'
import { EmptyBox, LoadingRows } from '../controls/placeholders.tsx'
import { SettingsHeader } from '../settings/settings-header.tsx'
import { SettingsRouter } from '../settings/settings-router.tsx'
import { ScreenGuard } from '../views/screen-failure.tsx'
import { frameScreens } from '../views/screens.ts'
import { isListView, isSettingsPage, listKindOf, navViewOf, VIEW_TITLES } from '../views/views.ts'
import { FavouritesHeader } from './favourites-header.tsx'

/** The shown view with its title. Each entry of the navigation gets a new `main`; all settings pages share one. */
export function FrameContent({ view }: { view: View }) {
  const main = useRef<HTMLElement>(null)
  const folder = useFolderStore(({ fo }) => fo?.id)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the focused button may vanish with its view or folder
  useEffect(() => {
    if (document.activeElement === document.body) moveFocusTo(main.current)
  }, [view, folder])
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

/** Stands in for a screen whose code is still being fetched, so that everything around it can already be used. */
function ComingScreen({ view }: { view: View }) {
  return (
    <>
      <Heading view={view} />
      <LoadingRows />
    </>
  )
}

function Screen({ view }: { view: View }) {
  // The calendar and the settings pages bring their own headings. `Heading` has one for a settings page only because
  // `ComingScreen` shows it while the page's code is being fetched.
  const { cal: Calendar } = frameScreens.views
  if (view === 'cal') return <Calendar />
  if (isSettingsPage(view)) return <SettingsRouter view={view} />
  return (
    <>
      <Heading view={view} />
      <Contents view={view} />
    </>
  )
}

function Heading({ view }: { view: View }) {
  if (view === 'favs') return <FavouritesHeader />
  if (isSettingsPage(view)) return <SettingsHeader t={VIEW_TITLES[view] ?? ''} />
  return (
    <>
      <h2 className="kh">
        {/* The list of sessions writes here how many it shows. */}
        {VIEW_TITLES[view]} {view === 'dash' && <span id="khn" />}
      </h2>
      {view === 'settings' && <div className="kceja" aria-hidden="true" />}
    </>
  )
}

function Contents({ view }: { view: View }) {
  const { dash: Sessions, exlist: Exercises } = frameScreens.views
  const list = useFolderStore(state => listKindOf(view, state.favt))
  const List = list === 'ex' ? Exercises : Sessions
  if (list) return <List favOnly={view === 'favs'} />
  if (view === 'settings') return <SettingsRouter view={view} />
  return view === 'pizarra' && <EmptyBox k="lp">Aquí irá la pizarra (Tesel).</EmptyBox>
}
