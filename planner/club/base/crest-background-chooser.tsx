import './crest-background-chooser.css'
import { useEffect, useState } from 'react'
import { loadImage, type Picture, scaleToCanvas } from '../../../common/image.ts'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { CREST_SIDE, type CrestVariants, crestVariants } from './crest.ts'

interface Props {
  /** The picked picture; none for a crest that is stored. */
  orig: Picture | undefined
  logo: string
  nobg: boolean
  onPick(nobg: boolean, picture: Picture): void
}

/** The crest with and without its background, to choose between; nothing until both can be shown. */
export function CrestBackgroundChooser({ orig, logo, nobg, onPick }: Props) {
  const stored = useStoredCrest(orig ? '' : logo)
  const picture = orig ?? stored
  const variants = useVariants(picture)
  if (!variants) return null

  const { con, sin, bCon, bSin, tenia } = variants
  // A stored crest that still has a background was chosen with it, whatever `nobg` says.
  const hasNoBackground = tenia ? !!orig && nobg : picture !== bCon
  return (
    <RadioGroup clase="crest-background" etiqueta="Fondo del escudo">
      <RadioButton on={!hasNoBackground} onClick={() => hasNoBackground && onPick(false, bCon)}>
        <img src={con} alt="" />
        Con fondo
      </RadioButton>
      <RadioButton on={hasNoBackground} onClick={() => hasNoBackground || onPick(true, bSin)}>
        <img src={sin} alt="" />
        Sin fondo
      </RadioButton>
    </RadioGroup>
  )
}

function useStoredCrest(logo: string): Picture | undefined {
  const [crest, setCrest] = useState<{ logo: string; picture: Picture }>()
  useEffect(() => {
    if (!logo) return
    let isWanted = true
    loadImage(logo).then(
      image => isWanted && setCrest({ logo, picture: scaleToCanvas(image, CREST_SIDE) }),
      () => {},
    )
    return () => {
      isWanted = false
    }
  }, [logo])
  return crest?.logo === logo ? crest.picture : undefined
}

/** A picture's two variants. The one that the coach chooses becomes the `picture`, and the variants stay the same. */
function useVariants(picture: Picture | undefined): CrestVariants | undefined {
  const [variants, setVariants] = useState<CrestVariants>()
  const isVariant = !!picture && (picture === variants?.bCon || picture === variants?.bSin)
  useEffect(() => {
    if (picture && !isVariant) setVariants(crestVariants(picture))
  }, [picture, isVariant])
  return isVariant ? variants : undefined
}
