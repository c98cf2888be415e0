import { type ReactNode, useEffect, useMemo, useState } from 'react'
import { counted } from '../../core/base/text.ts'
import { getFolderStore, trashItems } from '../../core/folders/folder-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { placesOfSession } from '../../core/sessions/session-store.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { CardLayer, type OpenLayer } from './card-layer.tsx'
import { CardLimit, useCardLimit } from './card-limit.ts'
import {
  type CardItem,
  type CardList,
  CardListContext,
  type CardPick,
  Renaming,
  SearchWords,
} from './card-list.ts'
import type { DeleteEntry } from './card-menu.tsx'
import { ITEM_KINDS } from './item-kinds.ts'
import { useCardGesture } from './use-card-gesture.ts'

interface CardsProps {
  w: ListKind
  words: readonly string[]
  /** How many items are listed. */
  count: number
  /** Must stay the same object until its content changes: a new one renders every card again. */
  pick: CardPick | undefined
  onOpen: (id: string) => void
  /** Shows a failure in the list's message line. */
  onFailure: (message: string) => void
  children: ReactNode
}

const SECOND_TAP_MS = 4000

/** Gives the cards below it their actions, and shows what these open. */
export function Cards({ w, words, count, pick, onOpen, onFailure, children }: CardsProps) {
  const { store, dataPath, prof } = useApp()
  const tree = dataPath()
  const canEdit = !isViewer(prof)
  const [layer, setLayer] = useState<OpenLayer>()
  const [renaming, setRenaming] = useState('')
  const limit = useCardLimit(words, count)
  const callbacks = useLatest({ onOpen, onFailure })
  const gesture = useCardGesture(() => !!pick || !!getFolderStore().msel)
  // By the time a menu's action ends, another layer may have been opened. That one must stay open.
  const close = () => setLayer(shown => (shown === layer ? undefined : shown))
  const deleteEntry = useTwoTapDelete(w, close, onFailure)

  const list = useMemo((): CardList => {
    const { mark, rename } = ITEM_KINDS[w]
    const fail = (message: string) => () => callbacks.current.onFailure(message)
    const show: CardList['show'] = (kind, item, from) => setLayer({ kind, item, card: from.closest('.kc')! })
    return {
      w,
      canEdit,
      pick,
      show,
      open: item => (pick ? pick.choose(item) : callbacks.current.onOpen(item.id)),
      flipFavourite: ({ id, fav }) =>
        mark(store, tree, id, { fav: !fav }).catch(fail('No se pudo actualizar el favorito.')),
      setColour: ({ id }, ccol) =>
        mark(store, tree, id, { ccol }).catch(fail('No se pudo cambiar el color.')),
      endRename(item, text) {
        setRenaming('')
        if (text) rename(store, tree, item, text).catch(fail('No se pudo cambiar el nombre.'))
      },
      gesture: (on, item) =>
        gesture(on, element => {
          if (on === 'ic') show('colour', item, element)
          else if (canEdit) setRenaming(item.id)
        }),
    }
  }, [w, store, tree, canEdit, pick, gesture, callbacks])

  return (
    <CardListContext value={list}>
      <SearchWords value={words}>
        <CardLimit value={limit}>
          <Renaming value={renaming}>{children}</Renaming>
        </CardLimit>
      </SearchWords>
      {layer && <CardLayer {...layer} borrar={pick ? undefined : deleteEntry(layer.item)} onClose={close} />}
    </CardListContext>
  )
}

/** The menu's last entry: the first tap asks, a second one soon after puts the item in the trash. */
function useTwoTapDelete(w: ListKind, onConfirmed: () => void, onFailure: (message: string) => void) {
  const { store, dataPath } = useApp()
  const [asked, setAsked] = useState('')
  useEffect(() => {
    if (!asked) return
    const timer = setTimeout(setAsked, SECOND_TAP_MS, '')
    return () => clearTimeout(timer)
  }, [asked])

  async function trash(id: string) {
    setAsked('')
    onConfirmed()
    const failures = await trashItems(store, dataPath(), w, [id])
    if (failures) onFailure(ITEM_KINDS[w].trashFailure)
  }

  return ({ id }: CardItem): DeleteEntry => {
    if (asked !== id) return { texto: 'Eliminar', onClick: () => setAsked(id) }
    const days = w === 'tr' ? placesOfSession(id).length : 0
    const texto = days ? `¿Seguro? Está en ${counted(days, 'día', 'días')} del calendario` : '¿Seguro?'
    return { texto, onClick: () => trash(id) }
  }
}
