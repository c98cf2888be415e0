import { type ComponentProps, useMemo } from 'react'
import { useDropdownPlacement } from '../../shell/controls/dropdown-placement.ts'
import { Popover } from '../../shell/dialogs/popover.tsx'

interface DropdownProps extends ComponentProps<typeof Popover> {
  /** The element that it hangs from: a selector, and where to look for it. */
  from: string
  within: HTMLElement
  align?: 'left' | 'right'
}

/** A popover of a card or folder, drawn where no card clips it. */
export function Dropdown({ from, within, align, clase, ...popover }: DropdownProps) {
  const container = useMemo(() => ({ current: within }), [within])
  useDropdownPlacement(true, container, popover.onClose, { boton: from, menu: `.${clase}`, align })
  return <Popover {...popover} aparte clase={`cfgp ${clase}`} />
}
