import { createStore } from 'zustand/vanilla'
import { until } from '../../core/base/pace.ts'

/**
 * How many drawings are under way. While a coach draws in a frame, and until the drawing is in its exercise, the editor
 * below stays as it is: what a slow save has to ask, and leaving, can wait.
 */
export const drawings = createStore(() => 0)

/** Ends with the call of the function that it returns. */
export function beginDrawing(): () => void {
  drawings.setState(count => count + 1)
  return () => drawings.setState(count => count - 1)
}

export const drawingEnded = (): Promise<void> => until(drawings, count => !count)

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
