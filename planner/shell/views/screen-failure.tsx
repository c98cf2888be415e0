import { Component, type ReactNode } from 'react'
import './screen-failure.css'
import { Button } from '../controls/button.tsx'

/** Stands in for a screen that can't be shown. */
export function ScreenFailure({ children }: { children: ReactNode }) {
  return (
    <div className="screen-failure" role="alert">
      <p>{children}</p>
      <Button onClick={() => location.reload()}>Volver a abrir</Button>
    </div>
  )
}

/** Keeps a screen that breaks from taking the whole app with it. */
export class ScreenGuard extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children
    return <ScreenFailure>Algo ha fallado en esta pantalla. Vuelve a abrir la app para seguir.</ScreenFailure>
  }
}
