import { useEffect, useState } from 'react'
import { brandMark } from '../../../common/brand.ts'
import './splash.css'
import { classes } from '../base/classes.ts'

const MARK = { __html: String(brandMark('#111111', '#ffffff')) }

/** Covers the app while it starts. With `out`, a hole grows from its middle and uncovers the app. */
export function LoadingSplash({ out, gone }: { out: boolean; gone: boolean }) {
  // Nobody knows how long the start takes: the bar slows down on its way to 90 %, and is full once the app is there.
  const [progress, setProgress] = useState(8)
  useEffect(() => {
    if (gone) return
    const timer = setInterval(() => setProgress(now => now + (90 - now) * 0.12), 250)
    return () => clearInterval(timer)
  }, [gone])

  if (gone) return null
  return (
    <div id="spl" className={classes(out && 'out')} role="status" aria-label="Cargando VELMAR Norba">
      <div className="splash-brand">
        {/* biome-ignore lint/security/noDangerouslySetInnerHtml: the app's own mark */}
        <svg viewBox="0 0 48 48" role="img" aria-label="VELMAR" dangerouslySetInnerHTML={MARK} />
        <h1>VELMAR NORBA</h1>
        <p>
          Planifica la semana.
          <br />
          Entrena a tus porteros.
        </p>
      </div>
      <div className="splash-bar">
        <div>
          <span style={{ scale: `${(out ? 100 : progress) / 100} 1` }} />
        </div>
        Cargando…
      </div>
    </div>
  )
}
