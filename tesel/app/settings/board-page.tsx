import { FIELD_VIEWS } from '../../model/catalog.ts'
import { GRID_STEPS } from '../../model/field.ts'
import { lookUp } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import { useRev } from '../../model/ui-store.ts'
import { Segments, Switch } from '../controls/controls.tsx'
import { changeProfile } from '../profile.ts'

const VIEWS = Object.entries(FIELD_VIEWS).map(([key, { n }]) => [key, n] as const)
const GRIDS = GRID_STEPS.map(step => [step, step ? `${step} m` : 'No'] as const)

/** How new boards begin. */
export function BoardPage() {
  useRev()
  const { defView = '', defGrid = 0, autoNum } = session.profile
  return (
    <>
      <h3>Pizarras nuevas</h3>
      <p className="hint">Así empieza cada pizarra que crees. Luego puedes cambiarlo en cada una.</p>
      <h4>Vista del campo</h4>
      <Segments<string>
        label="Vista del campo"
        options={VIEWS}
        value={lookUp(FIELD_VIEWS, defView) ? defView : 'area'}
        onChange={defView => changeProfile({ defView })}
      />
      <h4>Cuadrícula</h4>
      <Segments<number>
        label="Cuadrícula"
        options={GRIDS}
        value={defGrid}
        onChange={defGrid => changeProfile({ defGrid })}
      />
      <h3>Flechas</h3>
      <Switch
        text="Numerar las flechas solas (1, 2, 3…)"
        on={autoNum !== false}
        onChange={autoNum => changeProfile({ autoNum })}
      />
    </>
  )
}
