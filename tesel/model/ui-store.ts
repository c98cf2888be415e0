import { createStore } from './create-store.ts'

/** What the screens follow. The board itself changes in place: a higher `rev` asks them to render it again. */
interface UiState {
  rev: number
  toastMsg: string
  toastOn: boolean
}

export const uiStore = createStore<UiState>()(() => ({ rev: 0, toastMsg: '', toastOn: false }))

export function bumpRev(): void {
  uiStore.setState(({ rev }) => ({ rev: rev + 1 }))
}

/** Renders the calling component again whenever `rev` rises. */
export function useRev(): number {
  return uiStore(({ rev }) => rev)
}

let hideTimer: ReturnType<typeof setTimeout> | undefined

export function showToast(text: string): void {
  uiStore.setState({ toastMsg: text, toastOn: true })
  clearTimeout(hideTimer)
  hideTimer = setTimeout(() => uiStore.setState({ toastOn: false }), 2600)
}
