import { createStore } from 'zustand/vanilla'
import { until } from '../../core/base/pace.ts'

/**
 * How many drawings are under way: a coach draws in a frame, or the drawing isn't in its exercise yet. Meanwhile the editor
 * below doesn't close, and keeps back its questions, such as those after a slow save.
 */
export const drawingCount = createStore(() => 0)

/** Counts one more drawing until the returned function is called. */
export function beginDrawing(): () => void {
  drawingCount.setState(count => count + 1)
  return () => drawingCount.setState(count => count - 1)
}

export const drawingEnded = (): Promise<void> => until(drawingCount, count => !count)

/** Keeps the page open while a drawing is stored: the frame no longer holds it, and the editor doesn't have it yet. */
export async function whileStoring<T>(storing: Promise<T>): Promise<T> {
  const end = beginDrawing()
  const holdPage = (event: BeforeUnloadEvent) => event.preventDefault()
  window.addEventListener('beforeunload', holdPage)
  try {
    return await storing
  } finally {
    window.removeEventListener('beforeunload', holdPage)
    end()
  }
}
