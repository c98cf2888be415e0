import { createStore } from 'zustand/vanilla'
import { until } from '../../core/base/pace.ts'

/**
 * How many drawings are under way. While a coach draws in a frame, and until the drawing is in its exercise, the editor
 * below stays as it is: it doesn't close, and a question that follows a slow save has to wait.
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
