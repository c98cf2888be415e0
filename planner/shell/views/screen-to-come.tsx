import { EmptyBox } from '../controls/placeholders.tsx'

/** Stands in for a screen that is missing in the frame's table. */
export function ScreenToCome() {
  return <EmptyBox k="so_dur">Estamos preparando esta pantalla.</EmptyBox>
}
