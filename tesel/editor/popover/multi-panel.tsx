import { ActionChip } from '../overlays/action-chip.tsx'
import { ColorRow, CommonActions, LockChip } from './controls.tsx'
import { multiSelection } from './selection-key.ts'

/** The panel for several selected items, or for a whole group. */
export function MultiSelectionPanel() {
  const { count, colour, grouped, allLocked, anyLocked } = multiSelection()
  const groupChip = <ActionChip act={grouped ? 'ungroup' : 'group'} />
  return (
    <>
      <b className="heading">
        {grouped ? `Grupo de ${count} elementos` : `${count} elementos seleccionados`}
      </b>
      {allLocked ? (
        <>
          <p>Bloqueados: no se pueden mover ni editar.</p>
          <LockChip locked />
          <ActionChip act="dup" />
          <ActionChip act="copy" />
          {groupChip}
        </>
      ) : (
        <>
          <ColorRow color={colour} />
          {groupChip}
          <LockChip locked={false} />
          <CommonActions />
          <p>
            {anyLocked
              ? 'Hay elementos bloqueados: no se moverán ni cambiarán'
              : `Arrastra cualquiera para mover ${grouped ? 'el grupo' : 'la selección'}`}
          </p>
        </>
      )}
    </>
  )
}
