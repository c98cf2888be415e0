import { ASSETS } from '../model/assets.ts'
import './splash.css'

/** Covers everything until the first board is shown. */
export function BoardSplash({ out }: { out: boolean }) {
  return (
    <div id="splash" className={out ? 'out' : undefined} aria-hidden="true">
      <img src={ASSETS.iconoCarga} alt="" />
      <div>
        <h1>
          VELMAR<i>|</i>
          <span>TESEL</span>
        </h1>
        <p>La pizarra del portero</p>
      </div>
      <footer>
        <i />
        Cargando…
      </footer>
    </div>
  )
}
