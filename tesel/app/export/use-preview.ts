import { useEffect, useRef, useState } from 'react'
import { canvasBlob, readAsDataUrl } from '../../../common/image.ts'
import { renderBoardImage } from '../../model/export-image.ts'
import { session } from '../../model/session.ts'
import type { Board, ExportOptions } from '../../model/types.ts'

/** Milliseconds: of changes that follow each other faster, only the last is painted. */
const QUIET = 120

interface Preview {
  /** Data URL of the picture shown; empty until the first is painted. */
  address: string
  /** The picture of what is chosen now, once it is painted; nothing when that failed. */
  painted: () => Promise<Blob | undefined>
}

/** A board's picture as it will be exported. Each change paints it anew; an older one that ends late is dropped. */
export function usePreview(board: Board, options: ExportOptions, version: number): Preview {
  const [address, setAddress] = useState('')
  const newest = useRef<Promise<Blob | undefined>>(undefined)
  const wish = JSON.stringify(options)

  // biome-ignore lint/correctness/useExhaustiveDependencies: boards change in place, and `version` counts the changes
  useEffect(() => {
    let isNewest = true
    const paint = async () => {
      if (newest.current) await new Promise(resolve => setTimeout(resolve, QUIET))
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
    // Something else was chosen meanwhile.
    return wanted === newest.current ? picture : painted()
  }

  return { address, painted }
}
