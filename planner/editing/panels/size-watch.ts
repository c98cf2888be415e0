import { useEffect, useRef } from 'react'
import type { Block } from '../../core/blocks/block.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { blockSize, complexImageBudget } from '../frames/budgets.ts'
import { fitImage } from '../frames/fit-image.ts'
import type { BlockProps, SetBlock } from '../widgets/block-props.ts'
import { type Slot, slotsOf, withPhases } from '../widgets/phases.ts'

const HIGH_MARK = 740 * 1024

/**
 * Shrinks the large pictures of a complex exercise that comes near its size limit, so that further phases fit in. It may
 * have such pictures from when it was a normal exercise, where larger ones are allowed.
 */
export function useSizeWatch({ b, ro, set }: BlockProps): void {
  const isOver = !ro && blockSize(b) > HIGH_MARK
  const latest = useLatest({ b, set })
  const isShown = useRef(false)
  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])
  useEffect(() => {
    if (!isOver) return
    const set: SetBlock = update => latest.current.set(update)
    void shrinkLargeImages(latest.current.b, set, () => isShown.current)
  }, [isOver, latest])
}

export async function shrinkLargeImages(block: Block, set: SetBlock, goesOn: () => boolean): Promise<void> {
  const large = slotsOf(block).flatMap(({ img }) => (img.length > complexImageBudget ? [img] : []))
  for (const image of new Set(large)) {
    const fitted = await fitImage(image).catch(() => image)
    if (!goesOn()) return
    if (fitted.length >= image.length) continue
    const replace = <T extends Slot>(slot: T): T => (slot.img === image ? { ...slot, img: fitted } : slot)
    set(current => withPhases(replace(current), current.ph?.map(replace) ?? []))
  }
}
