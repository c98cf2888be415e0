import type { MouseEvent } from 'react'
import { IconButton } from '../../editing/widgets/icon-button.tsx'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { type CardItem, type CardLayerKind, useCardList } from './card-list.ts'

/** A card's buttons. While an exercise is being chosen it can only be looked at, or chosen. */
export function CardTools({ item }: { item: CardItem }) {
  const { w, canEdit, pick, show, flipFavourite } = useCardList()
  const opens = (layer: CardLayerKind) => (event: MouseEvent) => show(layer, item, event.currentTarget)
  return (
    <>
      <div className="card-tools">
        <IconButton label="Vista previa" onClick={opens('preview')}>
          <Icon k="ey" z={20} />
        </IconButton>
        {!(pick && w === 'ex') && (
          <>
            <IconButton label="Descargar informe" onClick={opens('report')}>
              <Icon k="pr" z={20} />
            </IconButton>
            <div className="kq">
              <IconButton
                className="card-heart"
                label={item.fav ? 'Quitar de favoritos' : 'Marcar como favorito'}
                aria-pressed={item.fav}
                onClick={() => flipFavourite(item)}
              >
                <Icon k="ht" z={20} />
              </IconButton>
              {canEdit && (
                <IconButton
                  className="card-settings"
                  label="Ajustes"
                  aria-haspopup="menu"
                  onClick={opens('menu')}
                >
                  <Icon k="md" z={20} />
                </IconButton>
              )}
            </div>
          </>
        )}
      </div>
      <PickButton item={item} />
    </>
  )
}

/** A session can be chosen only once for a day, but an exercise more than once for a session. */
function PickButton({ item }: { item: CardItem }) {
  const { w, pick } = useCardList()
  if (!pick) return null
  const isThere = pick.has(item)
  return (
    <div className="card-pick">
      {isThere && <span>{w === 'ex' ? 'Ya está en la sesión' : 'Ya está en este día'}</span>}
      {(w === 'ex' || !isThere) && (
        <Button tipo="acento" disabled={pick.busy} onClick={() => pick.choose(item)}>
          Elegir
        </Button>
      )}
    </div>
  )
}
