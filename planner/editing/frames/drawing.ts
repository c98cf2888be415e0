/**
 * While a coach draws in a frame, and until the drawing is in its exercise, the editor below stays as it is: what a slow
 * save has to ask, and leaving, can wait.
 */
const drawings = new Set<object>()
const waiting = new Set<() => void>()

/** Ends with the call of the function that it returns. */
export function beginDrawing(): () => void {
  const drawing = {}
  drawings.add(drawing)
  return () => {
    drawings.delete(drawing)
    if (drawings.size) return
    for (const goOn of waiting) goOn()
    waiting.clear()
  }
}

export async function drawingEnded(): Promise<void> {
  if (drawings.size) await new Promise<void>(resolve => waiting.add(resolve))
}

/** A drawing is on its way into its exercise: by now the frame holds it no longer, and the editor not yet. */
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
