import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'

/** What is searched for in the settings. The frame's search box writes it while their first page is shown. */
const query = createStore(() => ({ text: '' }))

export function setSettingsQuery(text: string): void {
  if (text !== query.getState().text) query.setState({ text })
}

export function useSettingsQuery(): string {
  return useStore(query, state => state.text)
}
