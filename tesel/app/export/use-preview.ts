import { useEffect, useRef, useState } from 'react'
import { canvasBlob, readAsDataUrl } from '../../../common/image.ts'
import { renderBoardImage } from '../../model/export-image.ts'
import { session } from '../../model/session.ts'
import type { Board, ExportOptions } from '../../model/types.ts'

/** In milliseconds. If changes follow each other faster than this, only the last one is painted. */
const QUIET_MS = 120

interface Preview {
  /** Data URL of the picture shown; empty until the first is painted. */
  address: string
  /** Waits for the picture with the present choices. Resolves to `undefined` if it can't be painted. */
  painted: () => Promise<Blob | undefined>
}

/** A board's picture as it will be exported. Each change paints a new one, and drops those that aren't ready yet. */
export function usePreview(board: Board, options: ExportOptions, version: number): Preview {
  const [address, setAddress] = useState('')
  const newest = useRef<Promise<Blob | undefined>>(undefined)
  const wish = JSON.stringify(options)

  // biome-ignore lint/correctness/useExhaustiveDependencies: boards change in place, and `version` counts the changes
  useEffect(() => {
    let isNewest = true
    const paint = async () => {
      if (newest.current) await new Promise(resolve => setTimeout(resolve, QUIET_MS))
      if (!isNewest) return
      const canvas = await renderBoardImage(board, JSON.parse(wish), session.profile)
      const picture = isNewest && (await canvasBlob(canvas))
      if (!picture) return
      const shown = await readAsDataUrl(picture)
      if (isNewest) setAddress(shown)
      return picture
    }
    newest.current = paint().catch(() => undefined)
    return () => {
      isNewest = false
    }
  }, [board, wish, version])

  async function painted(): Promise<Blob | undefined> {
    const wanted = newest.current
    const picture = await wanted
    // If something else was chosen meanwhile, waits for the newer picture.
    return wanted === newest.current ? picture : painted()
  }

  return { address, painted }
}
