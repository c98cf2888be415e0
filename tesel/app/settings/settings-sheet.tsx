import { BookOpen, HardDriveDownload, Image, Info } from 'lucide'
import { type ComponentType, useCallback, useEffect, useRef, useState } from 'react'
import type { Markup } from '../../../common/markup.ts'
import { iconDrawing, outlineIcon } from '../../../common/outline-icon.ts'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { session } from '../../model/session.ts'
import { useRev } from '../../model/ui-store.ts'
import { appVersion } from '../help/version-news.ts'
import { beginAtTop } from '../sheets/begin-at-top.ts'
import { useSheetBack } from '../sheets/open-sheet.tsx'
import { SideSheet } from '../sheets/side-sheet.tsx'
import { AboutPage } from './about-page.tsx'
import { BackupPage } from './backup-page.tsx'
import { BoardPage } from './board-page.tsx'
import { CrestBadge } from './crest-badge.tsx'
import { ExportPage } from './export-page.tsx'
import { ExportPreview } from './export-preview.tsx'
import { GuidePage } from './guide-page.tsx'
import { ProfilePage } from './profile-page.tsx'
import { isBackupOld, settingsSummary } from './summaries.ts'
import './settings.css'

type MenuPage = keyof typeof settingsSummary
type SettingsPage = MenuPage | 'perfil'

/** All pages. The menu has them in the order of `settingsSummary`, but the profile is opened by its card above the menu. */
const PAGES: Record<
  SettingsPage,
  { title: string; content: ComponentType; icon?: Markup; standaloneOnly?: true }
> = {
  perfil: { title: 'Mi perfil', content: ProfilePage },
  pizarra: { title: 'Pizarra', content: BoardPage, icon: UI_ICONS.field },
  export: { title: 'Exportación', content: ExportPage, icon: outlineIcon(iconDrawing(Image), 1.9) },
  copia: {
    title: 'Copia de seguridad',
    content: BackupPage,
    icon: outlineIcon(iconDrawing(HardDriveDownload), 1.9),
    standaloneOnly: true,
  },
  guia: { title: 'Guía rápida', content: GuidePage, icon: outlineIcon(iconDrawing(BookOpen), 1.9) },
  acerca: {
    title: 'Acerca de',
    content: AboutPage,
    icon: outlineIcon(iconDrawing(Info), 1.9),
    standaloneOnly: true,
  },
}

/** Inside the planner, some pages are left out, such as that for backups: the planner itself keeps the boards. */
const MENU = (Object.keys(settingsSummary) as MenuPage[]).filter(
  page => !(session.embed && PAGES[page].standaloneOnly),
)

export function SettingsSheet({ close }: { close: () => void }) {
  const [page, setPage] = useState<SettingsPage>()
  const body = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page begins at its top
  useEffect(() => beginAtTop(body.current), [page])
  useSheetBack(
    useCallback(() => {
      setPage(undefined)
      return page !== undefined
    }, [page]),
  )
  const { title, content: Content } = page ? PAGES[page] : { title: 'Ajustes', content: undefined }
  return (
    <SideSheet
      title={title}
      label="Ajustes"
      className="settings"
      back={page && { text: 'Ajustes', run: () => setPage(undefined) }}
      aside={page === 'export' && <ExportPreview />}
      body={body}
      close={close}
    >
      {Content ? <Content /> : <Home onPick={setPage} />}
    </SideSheet>
  )
}

function Home({ onPick }: { onPick: (page: SettingsPage) => void }) {
  useRev()
  const { embed, profile } = session
  return (
    <>
      <button type="button" className="profile-card" onClick={() => onPick('perfil')}>
        <CrestBadge />
        <b>{profile.name || (embed ? 'Tu perfil de Norba' : 'Tu nombre')}</b>
        <small>{profile.club || (embed ? 'Sin club' : 'Añade tu club y tu escudo')}</small>
        <InlineSvg html={embed ? UI_ICONS.chevR : UI_ICONS.edit} />
      </button>
      {MENU.map(page => (
        <button key={page} type="button" className="settings-row" onClick={() => onPick(page)}>
          <span className="tile icons">
            <InlineSvg html={PAGES[page].icon!} />
          </span>
          <b>{PAGES[page].title}</b>
          <small>
            {page === 'copia' && isBackupOld() && <i className="reminder" />}
            {settingsSummary[page]()}
          </small>
          <InlineSvg html={UI_ICONS.chevR} />
        </button>
      ))}
      {embed && <p className="hint centred">VELMAR Tesel dentro de VELMAR Norba · versión {appVersion}</p>}
    </>
  )
}
