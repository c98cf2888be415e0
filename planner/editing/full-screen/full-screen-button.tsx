import { Maximize } from 'lucide'
import { useState } from 'react'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { Pressable } from '../widgets/icon-button.tsx'
import { FullScreenBlockView } from './full-screen-block-view.tsx'
import { enterFullscreen } from './use-full-screen.ts'

export function FullScreenButton(props: BlockProps & { onMats: () => void }) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Pressable
        className="icon-button"
        label="Ver la imagen a pantalla completa"
        title="Pantalla completa"
        onPress={event => {
          if (event.type === 'click') enterFullscreen()
          setOpen(true)
        }}
      >
        <SvgIcon d={Maximize} size={21} />
      </Pressable>
      {isOpen && <FullScreenBlockView {...props} onClose={() => setOpen(false)} />}
    </>
  )
}
