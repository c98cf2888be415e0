import { BoundaryDeleteDialog, ClearDayDialog, CopyDayPicker, DayOffConflictDialog } from './day-dialogs.tsx'
import { DayMenu } from './day-menu.tsx'
import { EditMesocycleDialog, NewMesocycleDialog } from './mesocycle-dialogs.tsx'
import { usePageState } from './page-state.ts'
import { ActivateSeasonDialog } from './season-dialogs.tsx'
import { AddSessionDialog, PlacedSessionDialog, SessionTimeDialog, SlotDialog } from './session-dialogs.tsx'

/** The one dialog that is open over the calendar. */
export function OpenDialog() {
  const dialog = usePageState(state => state.dialog)
  switch (dialog?.k) {
    case 'add':
      return <AddSessionDialog {...dialog} />
    case 'placed':
      return <PlacedSessionDialog {...dialog} />
    case 'slot':
      return <SlotDialog {...dialog} />
    case 'time':
      return <SessionTimeDialog {...dialog} />
    case 'dayMenu':
      return <DayMenu {...dialog} />
    case 'copy':
      return <CopyDayPicker {...dialog} />
    case 'clear':
      return <ClearDayDialog {...dialog} />
    case 'dayOff':
      return <DayOffConflictDialog {...dialog} />
    case 'newMesocycle':
      return <NewMesocycleDialog {...dialog} />
    case 'mesocycle':
      return <EditMesocycleDialog {...dialog} />
    case 'boundary':
      return <BoundaryDeleteDialog {...dialog} />
    case 'activate':
      return <ActivateSeasonDialog {...dialog} />
    default:
      return null
  }
}
