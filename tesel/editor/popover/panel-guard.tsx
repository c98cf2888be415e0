import { Component, type ReactNode } from 'react'
import { ActionChip } from '../overlays/action-chip.tsx'

interface GuardProps {
  /** What the panel shows: once that differs, a panel that failed is tried again. */
  selection: string
  children: ReactNode
}

/** If an item's panel fails, the rest of the editor keeps working, and the item can still be deleted. */
export class PanelGuard extends Component<GuardProps, { selection: string; failed: boolean }> {
  override state = { selection: this.props.selection, failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  static getDerivedStateFromProps({ selection }: GuardProps, before: { selection: string }) {
    return selection === before.selection ? null : { selection, failed: false }
  }

  override render() {
    if (!this.state.failed) return this.props.children
    return (
      <div className="pop-body">
        <p>Este elemento está dañado y no se puede editar.</p>
        <ActionChip act="del" />
      </div>
    )
  }
}
