import { createRoot } from 'react-dom/client'
import '../../public/base.css'
import { readImageFile, scaleToCanvas } from '../../common/image.ts'
import {
  applyCrest,
  crestSource,
  ensureCrestPalette,
  pickCrestBackground,
  setCrestSource,
} from '../../planner/club/base/club-crest.ts'
import { clubDraft, openClubDraft } from '../../planner/club/base/club-draft.ts'
import { connectClub } from '../../planner/club/base/connect.ts'
import { CREST_SIDE } from '../../planner/club/base/crest.ts'
import { CrestBackgroundChooser } from '../../planner/club/base/crest-background-chooser.tsx'
import { useClubStore } from '../../planner/club/base/shown-club.ts'

/** The crest of a club as its page edits it, without the page. */
function Crest() {
  useClubStore()
  const draft = clubDraft()!
  void ensureCrestPalette()

  async function pick(file: File | undefined) {
    if (!file) return
    setCrestSource(scaleToCanvas(await readImageFile(file), CREST_SIDE))
    applyCrest(true)
  }

  return (
    <main style={{ padding: 16, maxWidth: 420 }}>
      <input type="file" aria-label="Escudo" onChange={event => pick(event.target.files?.[0])} />
      <section style={{ margin: '16px 0', padding: 12, background: 'var(--card)', borderRadius: 14 }}>
        <CrestBackgroundChooser
          orig={crestSource()}
          logo={draft.logo}
          nobg={draft.nobg}
          onPick={pickCrestBackground}
        />
      </section>
      {draft.logo && <img src={draft.logo} alt="Escudo del club" style={{ height: 120 }} />}
      <output aria-label="Colores">{[draft.c1, draft.c2, ...draft.pal].join(' ')}</output>
    </main>
  )
}

connectClub({ keepCard() {} })
openClubDraft()
createRoot(document.getElementById('app')!).render(<Crest />)
